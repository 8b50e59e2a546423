// Records to JSON and back, following their FIELDS. Keys are the fields' own names, in their order.
//
// Members may be numbers, bools, texts, enumerations (as integers), records, vectors, maps with text keys, optionals,
// shared and unique pointers to records (none = null), Vec2, Vec3, Quat, Mat4, Color. Floats are written as the
// shortest text that reads back the same 32-bit value; non-finite ones as 0.
#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

#include "Engine/Base/Fields.h"

namespace quenrel {

struct JsonError : std::runtime_error {  // says what is wrong, and where
    using std::runtime_error::runtime_error;
};

struct JsonStyle {
    bool leaveOutNone = false;          // members that hold none have no key; else null
    bool wholeFloatsWithPoint = false;  // 1.0 instead of 1
    int decimals = -1;                  // floats cut (not rounded) after so many decimals; -1: all
    bool indented = false;
    bool enumsByName = false;  // for files that people write; reading takes both
};

template <HasFields Record>
std::string ToJson(const Record& record, const JsonStyle& style = {});
template <HasFields Record>
void AppendJson(std::string& text, const Record& record, const JsonStyle& style = {});

// Unknown keys are skipped, missing keys and null keep what the record's constructor gave. Throws JsonError.
template <HasFields Record>
Record FromJson(std::string_view text);

}  // namespace quenrel
