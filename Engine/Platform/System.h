// What the machine under the game is and does. One small interface each for services that may be absent.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Engine/Async/Cancel.h"
#include "Engine/Base/Event.h"
#include "Engine/Data/Files.h"

namespace quenrel {

struct SystemInfo {
    static int MemoryMegabytes();         // 0 when unknown
    static int Cores();
    static int VideoMemoryMegabytes();    // 0 when unknown
    static std::string UiCulture();       // of the messages, such as "de-AT"; empty for none
    static std::string FormatCulture();   // of numbers and dates
    static std::string DeviceLanguage();  // in English: "German"; "Unknown"
    static std::string AppVersion();
};

struct Clipboard {
    static void SetText(const std::string& text);
    static std::string GetText();
};

void OpenWebAddress(const std::string& url);  // http and https only

// The links that the game was opened with: as an argument at the start, or by a second start that handed its link over.
struct Links {
    static std::string LaunchUrl();
    static void SetLaunchUrl(std::string url);
    static void Open(std::string url);  // raises Opened
    static Event<const std::string&>& Opened();
};

// Packs of drawings that a store delivers later.
class IAssetPackStore {
public:
    enum class Status { Unknown = 0, Pending, Downloading, Transferring, Completed, Failed, Cancelled, WaitingForWifi,
                        NotInstalled };
    struct State {
        std::string pack;
        Status status = Status::Unknown;
        std::string error;
    };
    virtual ~IAssetPackStore() = default;
    virtual Task<std::vector<State>> GetStates(std::vector<std::string> packs) = 0;
    virtual Task<> Download(std::vector<std::string> packs) = 0;
    virtual void CancelDownload(const std::vector<std::string>& packs) = 0;
    virtual Task<std::optional<bool>> AskForMobileData() = 0;
};

// Hands a text and a picture to whatever the player shares with.
class IShareSheet {
public:
    virtual ~IShareSheet() = default;
    virtual bool Share(const std::string& subject, const std::string& text, const std::optional<Path>& file) = 0;
};

}  // namespace quenrel
