// The recording of one player's battle, and the document in which it is stored on the server.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Engine/Base/Fields.h"
#include "Engine/Base/Math.h"
#include "Engine/Base/Ref.h"

namespace quenrel {

class LineMeshRenderer;

struct SpellStrokeLine {
    float PauseBeforeMs = 0;   // since the stroke before it ended, or else since its figure was shown
    std::vector<Vec3> Points;  // in the world
    float DurationSec = 0;
    Ref<LineMeshRenderer> Renderer;  // the stroke on the screen
    SOME_FIELDS(PauseBeforeMs, Points, DurationSec)
};

// One attempt at a figure.
struct SpellStroke {
    int FigureId = 0;      // counts the figures shown, from 1; attempts at the same one share it
    bool IsValid = false;  // completed, or missed
    std::vector<SpellStrokeLine> lines;
    float Accuracy = 0;  // 0 to 1
    FIELDS(FigureId, IsValid, lines, Accuracy)
};

struct SpellBattleTrack {
    int Version = 1;
    std::vector<SpellStroke> Figures;  // in the order in which they were judged
    FIELDS(Version, Figures)
};

struct DadiZazeBattleSave {
    std::string levelId;
    bool isWin = false;
    int myHp = 0;
    int enemyHp = 0;
    int linesDrawn = 0;
    std::string timestampUtc;
    std::shared_ptr<const SpellBattleTrack> track;
    FIELDS(levelId, isWin, myHp, enemyHp, linesDrawn, timestampUtc, track)
};

}  // namespace quenrel
