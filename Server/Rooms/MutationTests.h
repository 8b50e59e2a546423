// Spoils sound input a little, the same way for the same seed.
#pragma once

#include <random>
#include <string>
#include <vector>

namespace quenrel::server {

// Feeds parsers with text that is nearly right, so that it gets past their first checks. All
// choices come from one generator, and the seed alone decides them. A test makes one Mutator and
// calls Spoil on sound input as often as it likes.
class Mutator {
public:
    // Each has the next seed, so that --gtest_repeat tries new input for as long as one likes.
    Mutator() : _random(++_seeds) {}

    // From 0 to count - 1. The count must not be 0, so callers that pick a place in a text add 1
    // to its size.
    size_t Below(size_t count) { return _random() % count; }
    // The list must not be empty.
    const std::string& OneOf(const std::vector<std::string>& texts) { return texts[Below(texts.size())]; }

    std::string Spoil(std::string text) {
        // Signs of JSON and HTTP, numbers out of range, bytes that are not UTF-8, half a surrogate
        // pair and the like: pieces that random bytes would seldom make.
        static const std::vector<std::string> kPieces = {"\"",      "\\",
                                                         "{",       "}",
                                                         "[",       "]",
                                                         ",",       ":",
                                                         "\r\n",    "\r\n\r\n",
                                                         "null",    "-1",
                                                         "0",       "e9999",
                                                         "\xff",    "\xc3\xa4",
                                                         "%00",     "\\ud800",
                                                         "\\u0000", "..",
                                                         "true",    "99999999999999999999"};
        // One to three changes, each made to what the last one left.
        for (size_t left = 1 + Below(3); left > 0; --left) {
            // The place may be the very end, where erasing does nothing and replacing appends.
            // This also keeps an empty text valid input.
            const size_t at = Below(text.size() + 1), length = 1 + Below(12);
            switch (Below(6)) {
                case 0:
                    text.erase(at, length);
                    break;
                case 1:
                    text.replace(at, 1, 1, static_cast<char>(Below(256)));
                    break;
                case 2:
                    // Doubles a part of the text, which may give a key or a bracket twice.
                    text.insert(at, text.substr(Below(text.size() + 1), length));
                    break;
                case 3:
                    // A run of 1 to 16384 equal signs, for limits on depth, digits and size.
                    text.insert(at, size_t{1} << Below(15), "[{a9 "[Below(5)]);
                    break;
                default:
                    // Two of the six cases come here. Below(2) is 0 or 1, so the piece is either
                    // put in between or written over up to twelve bytes.
                    text.replace(at, Below(2) * length, OneOf(kPieces));
            }
        }
        return text;
    }

private:
    // Shared by all Mutators of the program; the first gets seed 1.
    static inline unsigned _seeds = 0;
    std::mt19937 _random;
};

// One of every frame that the game sends.
inline const std::vector<std::string> kSoundFrames = {
    R"({"type":"ping","id":7})",
    R"({"type":"lobby"})",
    R"({"type":"create","name":"a","password":"","maxPlayers":3,"open":true,"visible":true,"props":{"pub":true,"n":1.0},)"
    R"("lobbyProps":["pub"],"player":{"name":"Ada","props":{"rdy":false}}})",
    R"({"type":"join","name":"a","password":"","ticket":"","unless":{"go":true},)"
    R"("player":{"name":"B\u00f6","props":{"k":[1,{"x":null}]}}})",
    R"({"type":"leave"})",
    R"({"type":"room","props":{"pub":"\ud83d\ude00"},"open":true,"visible":true,"begun":true})",
    R"({"type":"player","props":{"rdy":true},"finished":true})",
    R"({"type":"call","to":"others","method":"Append","args":[-1.5e-3,"a\n",[[]]]})",
    R"({"type":"call","to":2,"method":"Undo","args":[]})",
};

}  // namespace quenrel::server
