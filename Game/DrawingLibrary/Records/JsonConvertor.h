#pragma once

#include <string>

#include "Engine/Data/Json.h"

namespace quenrel {

// The two ways in which the game writes its records, and the one in which it reads both.
struct JsonConvertor {
    // Saved drawings: every member, decimals cut after the fourth.
    template <class T>
    static std::string SerializeEngineObject(const T& record) {
        return ToJson(record, {.decimals = 4});
    }
    // Lists and uploads: members that hold none are left out, whole floats keep their point.
    template <class T>
    static std::string SerializeObject(const T& record) {
        return ToJson(record, {.leaveOutNone = true, .wholeFloatsWithPoint = true});
    }
    template <class T>
    static T DeserializeEngineObject(const std::string& json) {
        return FromJson<T>(json);
    }
    template <class T>
    static T DeserializeObject(const std::string& json) {
        return FromJson<T>(json);
    }
};
using IJsonConvertor = JsonConvertor;

}  // namespace quenrel
