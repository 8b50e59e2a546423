/*
 * Turns hand-written text into values through one family of overloads that return false when the
 * text makes no sense. Single numbers pass through one strict reader, and vectors read theirs as a
 * list built on it, so stray characters are refused everywhere alike. Colours are looked up by
 * name in a palette first and parsed as colour text otherwise. The palette is kept in statics and
 * read again when the resource folder changes.
 */
#include "Engine/Scene/FromText.h"

#include <charconv>
#include <map>

#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"
#include "Engine/Data/Json.h"
#include "Engine/Data/Resources.h"

namespace quenrel {

namespace {

std::string_view TakeWord(std::string_view& text) {
    text = Trim(text);
    const std::string_view word = text.substr(0, text.find_first_of(" \t\r\n"));
    text.remove_prefix(word.size());
    return word;
}

template <class Number>
bool ReadNumber(std::string_view text, Number& value) {
    text = Trim(text);
    Number read{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), read);
    // The whole text has to be used up: "12px" stops at the p and is refused. So are "inf" and
    // "nan", which from_chars reads for floats. The value is written only after this test.
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(read)) return false;
    value = read;
    return true;
}

// Read once for each resource folder.
const std::map<std::string, Color, std::less<>>& Palette() {
    static Path folder;
    static std::map<std::string, Color, std::less<>> palette;
    if (folder == Resources::Folder()) return palette;
    // Set before reading, so a missing or broken file is reported once for the folder and not at
    // every lookup.
    folder = Resources::Folder();
    palette.clear();
    const std::optional<std::string> file = Resources::ReadText("UI/Colors", {".json"});
    if (!file) {
        LogError("Resources/UI/Colors.json is missing");
        return palette;
    }
    try {
        for (const auto& [name, text] : FromJson<std::map<std::string, std::string>>(*file)) {
            const std::optional<Color> color = ParseColor(text);
            if (!color) LogError("Resources/UI/Colors.json: " + name + " is no colour: " + text);
            // A bad entry stays known by its name, in white, so lookups of it still succeed.
            palette[name] = color.value_or(kWhite);
        }
    } catch (const JsonError& error) {
        LogError(std::string("Resources/UI/Colors.json: ") + error.what());
    }
    return palette;
}

}  // namespace

bool FromText(std::string_view text, bool& value) {
    if (text != "true" && text != "false") return false;
    value = text == "true";
    return true;
}

bool FromText(std::string_view text, int& value) { return ReadNumber(text, value); }
bool FromText(std::string_view text, uint32_t& value) { return ReadNumber(text, value); }
bool FromText(std::string_view text, float& value) { return ReadNumber(text, value); }

bool FromText(std::string_view text, std::string& value) {
    value = text;
    return true;
}

bool FromText(std::string_view text, Vec2& value) {
    float n[2];
    const size_t count = NumbersFromText(text, n);
    if (count > 0) value = {n[0], n[count - 1]};
    return count > 0;
}

bool FromText(std::string_view text, Vec3& value) {
    float n[3] = {};
    const size_t count = NumbersFromText(text, n);
    if (count > 0) value = count == 1 ? Vec3(n[0], n[0], n[0]) : Vec3(n[0], n[1], n[2]);
    return count > 0;
}

bool FromText(std::string_view text, Color& value) {
    const std::string_view name = TakeWord(text);
    const bool isOurs = !name.starts_with('#') && Palette().contains(name);
    const std::optional<Color> color = isOurs ? Palette().find(name)->second : ParseColor(name);
    if (!color) return false;
    float alpha = color->a;
    // For "Sun 0.6" the rest is " 0.6", which replaces the colour's own alpha.
    if (!IsBlank(text) && !FromText(text, alpha)) return false;
    value = color->WithAlpha(alpha);
    return true;
}

std::string_view TakeItem(std::string_view& text) {
    const std::string_view item = text.substr(0, text.find(','));
    // Takes the comma too: "Sun, Coral" loses 4 characters and leaves " Coral". The last item has
    // no comma, so the minimum keeps the cut within the text.
    text.remove_prefix(std::min(text.size(), item.size() + 1));
    return Trim(item);
}

size_t NumbersFromText(std::string_view text, std::span<float> numbers) {
    size_t count = 0;
    for (text = Trim(text); !text.empty(); text = Trim(text)) {
        // The count is tested first, so nothing is written past the span. Numbers read before a
        // failure stay in it; only the returned 0 tells that they don't count.
        if (count == numbers.size() || !FromText(TakeWord(text), numbers[count])) return 0;
        ++count;
    }
    return count;
}

}  // namespace quenrel
