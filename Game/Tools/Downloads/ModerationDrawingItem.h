// One file in a moderator's queue.
#pragma once

#include <optional>

#include "Game/Tools/Quality/DrawingQuality.h"

namespace quenrel {

enum class ModerationStatus { None = 0, Pending = 1, InReview = 2, Approved = 3, Rejected = 4, Skipped = 5, Error = 6 };

struct ModerationDrawingItem {
    std::string Id;
    std::string StoragePath;  // the object's name on the server
    std::string LocalPath;    // its file in the cache
    std::string JsonText;
    UploadedDrawingRef Data;
    int DrawingDurationSeconds = 0;  // these four are the record's
    float Accuracy = 0;
    std::string PlayerName;
    int Index = 0;
    ModerationStatus Status = ModerationStatus::Pending;
    std::optional<DrawingQualityResult> Quality;
    bool IsSeen = false;  // to its end, as children will see it

    void SetData(UploadedDrawingRef data) {
        Data = std::move(data);
        if (!Data) return;
        DrawingDurationSeconds = Data->DrawingDurationSeconds;
        Accuracy = Data->Accuracy;
        PlayerName = Data->PlayerName;
        Index = Data->Index;
    }
    // Fills the record and the quality from the text. False when it holds no record.
    bool Analyze(const DrawingQualityRules& rules) {
        UploadedDrawingRef data;
        const bool isRecord = DrawingQualityAnalyzer::TryAnalyzeJson(JsonText, data, Quality.emplace(), rules);
        SetData(std::move(data));
        return isRecord;
    }
};
using ModerationItems = std::vector<ModerationDrawingItem>;

}  // namespace quenrel
