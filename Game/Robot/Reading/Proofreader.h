#pragma once

#include <set>
#include <string>
#include <vector>

#include "Engine/UI/Graphic.h"

namespace quenrel {

// Finds what a reader would stumble over, from the layout alone: a text that is cut or tiny, lacks a letter, leaves its
// card or the screen, lies over something else, or has a word that isn't of the player's language.
class Proofreader {
public:
    // Its words are right from now on, as they stand: Arabic that isn't joined, or is reversed twice, is another word.
    void Learn(const std::string& text);

    std::vector<std::string> FaultsOf(const Label& label) const;
    static std::vector<Label*> LabelsInSight();
    static std::vector<std::string> ButtonsOffScreen();  // their names; those in lists can be scrolled to

private:
    std::set<std::u32string> _words;
};

}  // namespace quenrel
