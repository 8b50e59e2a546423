/*
 * Builds a fresh list of errands for the monkeys, with its drawing and level thrown once per list,
 * and returns it shuffled. The scripts are joined from shared fragments, and a fragment that
 * others follow ends in ';' so that the next line starts cleanly.
 */
#include "Game/Robot/Monkey/Errands.h"

namespace quenrel {

std::vector<Errand> ShuffledErrands(Dice& dice) {
    // It is appended to "tap GroupView_", so one choice yields two lines: "tap GroupView_Flowers",
    // then "tap PreviewItem_Daisy".
    const std::string drawing =
        dice.Of(std::array{"Flowers;tap PreviewItem_Daisy", "Animals;tap PreviewItem_Elephant"});
    const std::string level = dice.Of(std::array{"MageFigures", "MageSymbols", "Archer"});
    const std::string step = "trace 1 0 3000;tap NextButton;", draw = step + step + "draw 1 0 3000;";
    const std::string result = "expect ResultText visible within 120;sleep 3";
    const std::string profile = "tap AchievementsButton;maybe CancelButton;";
    const std::string befriend = "introduce code Monkey;meet;attempt befriend $code;";
    // The last ';' does no harm where this stands alone as an errand, as std::getline gives no
    // empty line after it.
    const std::string rooms =
        "tap GroupView_art_battle;tap FriendsButton;tap Players2Button;tap MultiplayerItem_WaterAndFire;";
    const std::string host = rooms + "tap CreateRoomButton;tap ShareButton;remember room link;";
    const std::string ready =
        "expect StartButton enabled within 15;sleep 2;tap StartButton;"
        "expect NextButton visible within 15;sleep 4;";
    // Used by the host alone, so the guest goes on with its steps while the other's network is
    // off.
    const std::string dropOut = "network off;sleep 3;network on;tap StartButton;";

    std::vector<Errand> errands = {
        {"tap GroupView_" + drawing + ";" + draw + "wait ShareButton"},
        {"tap GroupView_" + drawing + ";" + step},
        {"tap Saved;tap SavedDrawing_0"},
        {profile + "tap AvatarButton"},
        {profile + "tap FriendsTabButton"},
        {profile + "tap FriendsTabButton;maybe BlockedUsersButton;maybe UnblockButton"},
        {"tap GroupView_art_battle;tap RandomButton;tap MultiplayerItem_WaterAndFire;" + draw + result},
        {"tap GroupView_dadi_zaze;tap BattleLevel_" + level + ";wait TimerText 20;cast;cast;fight 1 0.1 2000;" +
         result},
        {rooms},
        {befriend, befriend},
        {host + "meet;" + ready + draw + result, "meet;link $room;" + ready + draw + result},
        {host + "meet;" + ready + step + dropOut + step, "meet;link $room;" + ready + step + step},
        {befriend + host + "meet;tap InviteFriendButton;tap InviteButton;" + ready,
         befriend + "meet;wait AcceptButton 20;tap AcceptButton;" + ready},
    };
    // Swaps from the back: of 13 errands the last changes places with one of all 13, itself
    // included, then the twelfth with one of the first 12. Thrown with the monkeys' dice, the
    // order follows from the run's seed.
    for (size_t i = errands.size(); i > 1; --i) std::swap(errands[i - 1], errands[dice.Below(i)]);
    return errands;
}

}  // namespace quenrel
