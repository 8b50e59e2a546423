/*
 * Plays casts, deaths, damage numbers and clips by stepping the game's loop, and checks what can
 * be seen of them. The fixture launches the game and makes a Mage; Wait steps the loop, and hits
 * counts the casts that have landed. The waits follow the delays of the controller, the projectile
 * and the popup, so a change there moves them too. The last test gives up the game for a small
 * stage of its own and reads pixels from it.
 */
#include "Engine/Testing/StageTests.h"
#include "Game/DadiZaze/Characters/CharacterAnimator.h"
#include "Game/DadiZaze/Characters/DadiZazeCharacterController.h"
#include "Game/DadiZaze/Characters/DamagePopup.h"
#include "Game/DadiZaze/Characters/ProjectileController.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

constexpr Vec3 kTarget{9, 0, 0};

DadiZazeCharacterController& Make(const std::string& name) {
    return *Template::Load("DadiZaze/Prefabs/" + name)->Instantiate<DadiZazeCharacterController>();
}

class CharacterTest : public RunningGame {
protected:
    CharacterTest() {
        Launch();
        Play("wait GroupView_dadi_zaze");
        mage = Make("Mage");
    }

    void Cast() {
        mage->Cast(kTarget, [this] { ++hits; });
    }
    void Wait(double seconds) { game->loop.StepFor(seconds); }
    std::string Pose() const { return mage->GetNode().FindBelow("Picture")->Get<WorldSprite>()->GetSprite()->Name(); }
    // Counts hidden ones too, so projectiles resting in the pool are included.
    static size_t Projectiles() { return World::Current().FindAll<ProjectileController>(true).size(); }

    Ref<DadiZazeCharacterController> mage;
    int hits = 0;
};

// With a delay of 0.3 s and a flight of 0.45 s the paint lands at 0.75 s; the checks at 0.72 s and
// 0.82 s lie on either side.
TEST_F(CharacterTest, PaintLeavesAfterTheWindUpAndCountsWhenItArrives) {
    Cast();
    Wait(0.27);
    EXPECT_EQ(Projectiles(), 0u);
    Wait(0.2);
    const Node& paint = World::Current().Find<ProjectileController>()->GetNode();
    EXPECT_GT(paint.Position().x, mage->CastPoint()->Position().x);
    EXPECT_EQ(Pose(), "Attack");
    Wait(0.25);
    EXPECT_EQ(hits, 0);
    Wait(0.1);
    EXPECT_EQ(hits, 1);
    EXPECT_EQ(paint.Position(), kTarget);
    Wait(1);
    EXPECT_FALSE(paint.IsActive());
    EXPECT_EQ(Pose(), "Rest");
}

// After DieAnim the second cast and the hurt are refused, while the first cast, still winding up,
// goes on.
TEST_F(CharacterTest, AfterTheEndOnlyACastThatHadBegunLands) {
    Cast();
    Wait(0.1);
    mage->DieAnim();
    Cast();
    mage->HurtAnim();
    Wait(2);
    EXPECT_EQ(hits, 1);
    EXPECT_EQ(Pose(), "Die");
}

// At 0.4 s the first paint is in the air and the second cast still waits for its delay. The pool
// goes with the mage, so the paint destroys itself after landing.
TEST_F(CharacterTest, AWaitingCastGoesWithItsCasterAndFlyingPaintClearsItselfAway) {
    Cast();
    Wait(0.4);
    Cast();
    mage->ShowDamage(25, true);
    mage->GetNode().Destroy();
    EXPECT_EQ(World::Current().FindNode("DamageText"), nullptr);
    Wait(2);
    EXPECT_EQ(hits, 1);
    EXPECT_EQ(Projectiles(), 0u);
}

// Of 12 that land, 10 are kept and 2 destroyed; the next 10 casts make no new ones.
TEST_F(CharacterTest, TenProjectilesAreKeptAndUsedAgain) {
    for (const int casts : {12, 10}) {
        for (int i = 0; i < casts; ++i) Cast();
        Wait(0.5);
        EXPECT_EQ(Projectiles(), static_cast<size_t>(casts));
        Wait(1.5);
        EXPECT_EQ(Projectiles(), 10u);
    }
    EXPECT_EQ(hits, 22);
}

// 0.2 s is within the pop-in of 0.25 s, so the number has not begun to rise; after 1.45 s it is
// gone.
TEST_F(CharacterTest, ADamageNumberRisesOverItsCharacterAndGoes) {
    mage->GetNode().SetPosition({-4, -2, 0});
    mage->ShowDamage(25, true);
    const Ref<Label> number = Widget<Label>("DamageText");
    EXPECT_EQ(number->GetText(), "-25");
    Wait(0.2);
    const Vec2 start = number->GetNode().Position().XY();
    EXPECT_LT((start - Camera::Main()->WorldToScreen({-4, -0.2f, 0})).Length(), 1);
    Wait(1.2);
    EXPECT_GT(number->GetNode().Position().y, start.y + 20);
    Wait(0.1);
    EXPECT_FALSE(number);
}

// Pictures are made by workers, and let go when nobody asks for them: a pose must not wait for its own.
TEST_F(CharacterTest, NoFrameOfAnyClipIsWithoutItsPicture) {
    game.reset();
    Stage stage(320, 180);
    for (const char* name : {"Mage", "RivalMage", "Archer", "RivalArcher"}) {
        Node& character = Make(name).GetNode();
        auto& picture = *character.FindBelow("Picture")->Get<WorldSprite>();
        // Longer than the 0.55 s of Enter, which plays by itself.
        stage.loop.StepFor(0.6);
        using enum CharacterAnimator::Clip;
        for (const auto clip : {SmashAttack, Hurt, Jump, Die}) {
            character.Get<CharacterAnimator>()->Play(clip);
            for (int frame = 0; frame < 35; ++frame) {
                ASSERT_NE(stage.ShownAt(picture.GetNode().WorldPoint({0, 0.9f, 0})), (Rgba8{255, 255, 255, 255}))
                    << name << " " << picture.GetSprite()->Name();
            }
        }
        character.Destroy();
    }
}

}  // namespace
}  // namespace quenrel
