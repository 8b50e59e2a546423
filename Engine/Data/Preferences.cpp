#include "Engine/Data/Preferences.h"

#include <atomic>
#include <map>
#include <mutex>
#include <variant>

#include "Engine/Async/Workers.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"
#include "Engine/Data/JsonReader.h"
#include "Engine/Data/JsonWriter.h"

namespace quenrel {

namespace {

using Value = std::variant<int, std::string>;
using Values = std::map<std::string, Value, std::less<>>;

std::string ToText(const Values& values) {
    std::string text;
    JsonWriter out(text, {.indented = true});
    out.Begin('{');
    for (const auto& [key, value] : values) {
        out.AnyKey(key);
        if (const int* number = std::get_if<int>(&value)) {
            out.Integer(int64_t{*number});
        } else {
            out.Text(std::get<std::string>(value));
        }
    }
    out.End('}');
    return text;
}

Values FromText(const std::string& text) {
    Values values;
    JsonReader in(text);
    for (in.Begin('{'); !in.End('}'); in.Next('}')) {
        auto& value = values[in.Key()];
        if (in.IsText()) {
            value = in.Text();
        } else {
            value = in.Integer<int>();
        }
    }
    in.ExpectEnd();
    return values;
}

class Store {
public:
    static Store& Shared() {
        static Store& store = *new Store;  // workers may still copy while the process ends
        return store;
    }

    template <class T>
    std::optional<T> Get(std::string_view key) {
        const std::lock_guard lock(_mutex);
        const auto found = _values.find(key);
        const T* value = found != _values.end() ? std::get_if<T>(&found->second) : nullptr;
        return value ? std::optional<T>(*value) : std::nullopt;
    }
    bool Has(std::string_view key) {
        const std::lock_guard lock(_mutex);
        return _values.contains(key);
    }
    void Set(std::string_view key, Value value) {
        const std::lock_guard lock(_mutex);
        const auto found = _values.find(key);
        if (found != _values.end() && found->second == value) return;
        _values.insert_or_assign(std::string(key), std::move(value));
        _changed = true;
    }
    void Delete(std::string_view key) {
        const std::lock_guard lock(_mutex);
        const auto found = _values.find(key);
        if (found == _values.end()) return;
        _values.erase(found);
        _changed = true;
    }

    void Open() {
        const std::lock_guard fileLock(_fileMutex);
        const Path folder = Files::DataFolder();
        _file = folder / "preferences.json";
        _copy = folder / "preferences.copy.json";
        bool isUnreadable = false;
        std::optional<Values> values = Read(_file, isUnreadable);
        const bool restored = !values && (values = Read(_copy, isUnreadable));
        if (restored) {
            LogWarning("The preferences come from their last good copy, " + _copy.string());
            PutAside(_file);  // it may still be there, and unreadable
        }
        std::error_code missing;  // with a whole home, and not just for a new player
        std::filesystem::create_directories(folder, missing);
        _isAway = !values && (isUnreadable || missing);
        if (_isAway) LogWarning("The player's progress can't be read, and that of this run won't be kept");

        const std::lock_guard lock(_mutex);
        _values = values.value_or(Values());
        _changed = restored;
    }
    bool IsAway() const { return _isAway; }

    void Save() {
        const std::lock_guard fileLock(_fileMutex);  // a later save never ends up below an earlier one
        if (_file.empty() || _isAway) return;
        std::string text;
        {
            const std::lock_guard lock(_mutex);
            if (!std::exchange(_changed, false)) return;
            text = ToText(_values);
        }
        try {
            Files::WriteAtomically(_file, text, Survives::Kill);
        } catch (const IoError& error) {
            LogError(error.what());
            const std::lock_guard lock(_mutex);
            _changed = true;
            return;
        }
        _toCopy = std::move(text);
        if (!std::exchange(_isCopying, true)) (void)Background([this] { Copy(); });
    }

private:
    static Path PutAside(const Path& file) {
        const Path aside = Path(file).replace_extension(".damaged.json");
        std::error_code ignored;
        std::filesystem::rename(file, aside, ignored);
        return aside.filename();
    }

    // None when the file is missing, damaged or unreadable; a damaged one is put aside.
    static std::optional<Values> Read(const Path& file, bool& isUnreadable) {
        try {
            const std::optional<std::string> text = Files::TryRead(file);
            return text ? std::optional<Values>(FromText(*text)) : std::nullopt;
        } catch (const JsonError& error) {
            LogError(file.string() + " is damaged and was put aside as " + PutAside(file).string() + ": " +
                     error.what());
        } catch (const IoError& error) {
            isUnreadable = true;
            LogError(error.what());
        }
        return std::nullopt;
    }

    // On a worker. Of the saves that come meanwhile it copies the last one.
    void Copy() {
        for (;;) {
            std::string text;
            Path copy;
            {
                const std::lock_guard lock(_fileMutex);
                _isCopying = !_toCopy.empty();
                if (!_isCopying) return;
                text = std::exchange(_toCopy, "");
                copy = _copy;
            }
            try {
                Files::WriteAtomically(copy, text);
            } catch (const IoError& error) {
                LogError(error.what());
            }
        }
    }

    std::mutex _mutex;  // for the values; never held while the disk works
    Values _values;
    bool _changed = false;

    std::mutex _fileMutex;
    Path _file, _copy;  // none until opened
    std::atomic<bool> _isAway = false;
    std::string _toCopy;
    bool _isCopying = false;
};

}  // namespace

bool Preferences::Has(std::string_view key) { return Store::Shared().Has(key); }
int Preferences::GetInt(std::string_view key, int fallback) { return Store::Shared().Get<int>(key).value_or(fallback); }
std::string Preferences::GetText(std::string_view key, std::string_view fallback) {
    return Store::Shared().Get<std::string>(key).value_or(std::string(fallback));
}
void Preferences::SetInt(std::string_view key, int value) { Store::Shared().Set(key, value); }
void Preferences::SetText(std::string_view key, std::string_view value) {
    Store::Shared().Set(key, std::string(value));
}
void Preferences::Delete(std::string_view key) { Store::Shared().Delete(key); }
void Preferences::Save() { Store::Shared().Save(); }
void Preferences::Open() { Store::Shared().Open(); }
bool Preferences::AreAway() { return Store::Shared().IsAway(); }

}  // namespace quenrel
