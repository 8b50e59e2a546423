/*
 * Fetches the regions, picks the quickest by ping and makes the address under which a channel to
 * one is opened. FetchAsync has to succeed first, because the other methods look things up in the
 * list that it fills. PingAsync takes its addresses from UrlAsync and leaves the winner in
 * `_best`, which a later fetch clears when that region is no longer listed.
 */
#include "Game/RealtimeMultiplayer/Networking/Client/RegionDirectory.h"

#include "Engine/Base/Text.h"
#include "Engine/Data/Json.h"
#include "Game/RealtimeMultiplayer/Networking/Client/RoomFrames.h"
#include "Game/Social/Cloud/IGameServer.h"

namespace quenrel {

namespace {

constexpr size_t kMostRegions = 64;  // a ping opens a connection to each

struct ListedRegion {
    std::string code, url;
    FIELDS(code, url)
};
struct RegionList {
    std::vector<ListedRegion> regions;
    FIELDS(regions)
};

// A path of the game's own server, or a whole address. Whatever else a server names, such as a page of the router at
// home, is never called.
bool LeadsToRooms(std::string_view url) {
    constexpr std::string_view kRooms = "/v1/rooms/";
    for (const std::string_view scheme : {"ws://", "wss://"}) {
        if (url.starts_with(scheme)) url.remove_prefix(std::min(url.find_first_of("/?#\\", scheme.size()), url.size()));
    }
    // One name may follow the prefix. A further slash, a backslash or a percent sign could lead
    // elsewhere, so "/v1/rooms/../x" is turned down.
    return url.starts_with(kRooms) && url.find_first_of("/\\%", kRooms.size()) == url.npos;
}

bool IsPong(const std::string& text) try { return ServerFrame::Read(text).type == "pong"; } catch (const JsonError&) {
    return false;
}

}  // namespace

std::string NormalizeRegionCode(std::string_view code) {
    code = Trim(code);
    return ToLowerInvariant(code.substr(0, code.find('/')));
}

Task<> RegionDirectory::FetchAsync(CancelToken ct) {
    const HttpAnswer answer = co_await _server->SendAsync({.url = "/v1/regions", .seconds = kSecondsToAnswer}, ct);
    // Gathered apart from `_regions`, so that a failure below leaves the old list whole.
    std::vector<Region> regions;
    try {
        for (const auto& [code, url] : FromJson<RegionList>(answer.body).regions) {
            const bool isUsable = !NormalizeRegionCode(code).empty() && LeadsToRooms(url);
            if (isUsable && regions.size() < kMostRegions) regions.push_back({code, url});
        }
    } catch (const JsonError&) {
        // Some other page in the server's place.
    }
    if (!answer.IsSuccess() || regions.empty()) throw NetworkError("The server names no regions");
    _regions = std::move(regions);
    // The only region is the best one without a ping.
    if (_regions.size() == 1) _best = _regions.front().code;
    if (!Has(_best)) _best.clear();
}

std::vector<std::string> RegionDirectory::Codes() const {
    std::vector<std::string> codes;
    for (const Region& region : _regions) codes.push_back(region.code);
    return codes;
}

const RegionDirectory::Region* RegionDirectory::Find(std::string_view code) const {
    const auto found = std::ranges::find(_regions, NormalizeRegionCode(code),
                                         [](const Region& region) { return NormalizeRegionCode(region.code); });
    return found == _regions.end() ? nullptr : &*found;
}

bool RegionDirectory::Has(std::string_view code) const { return Find(code) != nullptr; }

Task<std::string> RegionDirectory::UrlAsync(std::string code, CancelToken ct) {
    const Region* region = Find(code);
    if (!region) throw NetworkError("There is no such region");
    const std::string url = co_await _server->ChannelUrlAsync(region->url, ct);
    // An address that has a query already gets "&version=mp-v1", any other "?version=mp-v1".
    co_return url + (url.find('?') == std::string::npos ? '?' : '&') + "version=" + kRealtimeVersion;
}

Task<std::string> RegionDirectory::PingAsync() {
    // A count and not a flag, as pings may overlap.
    ++_pings;
    const CompletionSource<std::string> first;
    const std::vector<std::string> codes = Codes();
    // Regions that may still answer. When the last one drops out, the empty result ends the wait
    // before its time is up.
    size_t left = codes.size();
    const auto giveUpOne = [&] {
        if (--left == 0) first.TrySetResult("");
    };
    // Declared after what the handlers refer to, so the channels are destroyed before it.
    std::vector<std::unique_ptr<Channel>> probes;
    for (const std::string& code : codes) {
        try {
            const std::string url = co_await UrlAsync(code, {});
            Channel& probe = *probes.emplace_back(std::make_unique<Channel>(*_network, url));
            probe.Received.Subscribe(this, [first, code](const std::string& text) {
                if (IsPong(text)) first.TrySetResult(code);
            });
            probe.Ended.Subscribe(this, [&](const ChannelEnd&) { giveUpOne(); });
            probe.Send(ClientFrames::kPing);
        } catch (const NetworkError&) {
            giveUpOne();
        }
    }
    // With no regions nothing would complete `first`, and the wait would last its full time.
    if (!codes.empty()) co_await WhenAny(first.GetTask(), Delay(kSecondsToAnswer));
    // Does nothing if a region has answered; after a timeout it supplies the result that is read
    // below.
    first.TrySetResult("");
    --_pings;
    co_return _best = first.GetTask().Result();
}

}  // namespace quenrel
