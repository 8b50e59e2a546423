/*
 * Makes up player names from an adjective, a noun and a two-digit number, each drawn at random.
 * Nothing is remembered between calls and nothing checks for repeats, so two players can get the
 * same name. The words are plain ASCII letters, each starting with a capital, which keeps the
 * parts readable without a separator.
 */
#include "Game/Achievement/Player/NicknameService.h"

#include <span>

#include "Engine/Base/Random.h"

namespace quenrel {

namespace {

// The longest words in both lists have six letters, so a name has at most 6 + 6 + 2 = 14
// characters, as in "VelvetDragon99". The shortest have three, which gives 8, as in "IcyFox10".
// New words should keep names within the 3 to 20 that DisplayNameValidator allows.
constexpr const char* kAdjectives[] = {
    "Neon",   "Pixel",  "Cosmic", "Magic", "Sunny",  "Lucky",  "Tiny",   "Swift",  "Fluffy", "Cloud", "Star",
    "Misty",  "Cherry", "Snowy",  "Spicy", "Turbo",  "Aqua",   "Nova",   "Ghost",  "Cute",   "Robo",  "Glitch",
    "Soft",   "Shiny",  "Spark",  "Icy",   "Warm",   "Fuzzy",  "Jelly",  "Mint",   "Spook",  "LoFi",  "Kawaii",
    "Vivid",  "Zippy",  "Frost",  "Honey", "Sugar",  "Sweet",  "Brave",  "Silent", "Wild",   "Retro", "Royal",
    "Dream",  "Velvet", "Lunar",  "Solar", "Softy",  "Chill",  "Hyper",  "Epic",   "Pastel", "Artsy", "Sketch",
    "Dotted", "Stripe", "Bubbly", "Fairy", "Gleam",  "Bright", "Happy",  "Calm",   "Cozy",   "Snug",  "Rapid",
    "Quick",  "Speedy", "Flashy", "Giddy", "Chic",   "Fresh",  "Zesty",  "Brisk",  "Neat",   "Slick", "Bold",
    "Moony",  "Rainy",  "Storm",  "Windy", "Fiery",  "Hot",    "Cool",   "Glowy",  "Glass",  "Urban", "Cyber",
    "Arctic", "Silky",  "Floral", "Prime", "Major",  "Minor",  "Mono",   "Sharp",  "Clean",  "Plain", "Fair",
    "Glam",   "Bliss",  "Jolly",  "Peppy", "Breezy", "Airy",   "Keen",   "Merry",  "Nifty",  "Plush", "Sassy",
    "Snazzy", "Tidy",   "Witty",  "Zany",  "Minty",  "Dreamy", "Sprite", "Pixie",  "Mystic", "Chilly"};

// Some words, such as "Pixel" and "Ghost", are in the adjectives too, so a name like
// "PixelPixel42" can come up.
constexpr const char* kNouns[] = {
    "Cat",    "Dog",    "Fox",    "Panda",  "Owl",    "Bear",   "Bunny",  "Duck",   "Koala",  "Tiger",  "Wolf",
    "Lynx",   "Frog",   "Bee",    "Puppy",  "Kitty",  "Otter",  "Deer",   "Pony",   "Mouse",  "Dragon", "Shark",
    "Whale",  "Snake",  "Horse",  "Goose",  "Sloth",  "Husky",  "Chick",  "Crab",   "Star",   "Moon",   "Comet",
    "Rocket", "Galaxy", "Planet", "Meteor", "Nova",   "Cloud",  "Skies",  "Donut",  "Cookie", "Muffin", "Pizza",
    "Noodle", "Burger", "Waffle", "Sushi",  "Candy",  "Chips",  "Berry",  "Peach",  "Lemon",  "Latte",  "Fries",
    "Tacos",  "Toast",  "Apple",  "Mango",  "Grape",  "Bubble", "Cactus", "Robot",  "Skate",  "Brush",  "Pencil",
    "Phone",  "Camera", "Radio",  "Pixel",  "Laser",  "Drone",  "Dice",   "Torch",  "Lamp",   "Clock",  "Charm",
    "Gem",    "Shell",  "Leaf",   "Slime",  "Ghost",  "Snow",   "Heart",  "Crown",  "Bow",    "Bell",   "Gift",
    "Stone",  "Flame",  "Flower", "Stars",  "Wave",   "Spark",  "Moon",   "Lion",   "Zebra",  "Hippo",  "Rhino",
    "Robin",  "Eagle",  "Hawk",   "Raven",  "Crow",   "Swan",   "Dove",   "Goat",   "Sheep",  "Pig",    "Cow",
    "Bison",  "Mole",   "Hare",   "Ant",    "Bug",    "Llama",  "Yak",    "Gecko",  "Newt",   "Ray",    "Squid",
    "Trout",  "Manta",  "Bat",    "Coral",  "Reef",   "Rock",   "River",  "Brook",  "Field",  "Hill",   "Pond",
    "Storm",  "Rain",   "Breeze", "Fog",    "Mist",   "Bloom",  "Petal",  "Grass",  "Shore",  "Desert", "Cherry",
    "Plum",   "Pear",   "Guava",  "Banana", "Carrot", "Onion",  "Garlic", "Chili",  "Sugar",  "Honey",  "Jam",
    "Cream",  "Bread",  "Bagel",  "Pasta",  "Sauce",  "Paint",  "Ink",    "Easel",  "Paper",  "Pen",    "Brushy",
    "Chalk",  "Crayon", "Marker", "Frame",  "Album",  "Sketch", "Layer",  "Panel",  "Scene",  "Story",  "Comic",
    "Manga",  "Tablet", "Laptop", "Cable",  "Pad",    "Bot",    "Chip",   "Wire",   "Timer",  "Scope",  "LED",
    "Servo",  "Fairy",  "Angel",  "Witch",  "Wizard", "Rune",   "Aura",   "Spirit", "Orb",    "Globe",  "Myth"};

// Takes a span, so that lists of different lengths share this code. The list mustn't be empty, as
// there would be no valid index to draw. Returning a string rather than the pointer is what lets
// the caller join the parts with +.
std::string AnyOf(std::span<const char* const> words) {
    return words[static_cast<size_t>(Random::Range(0, static_cast<int>(words.size())))];
}

}  // namespace

std::string NicknameService::GeneratePlayerNickname() {
    // The upper bound is exclusive, as in AnyOf, so the number runs from 10 to 99 and always has
    // two digits.
    return AnyOf(kAdjectives) + AnyOf(kNouns) + std::to_string(Random::Range(10, 100));
}

}  // namespace quenrel
