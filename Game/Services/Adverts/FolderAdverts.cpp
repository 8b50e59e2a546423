/*
 * Shows pictures from a folder as adverts, with one always loaded ahead of its turn where
 * possible. Initialize starts the listing of the folder and the first load; Show hands the loaded
 * picture to a card and starts loading the next. The list of files is a queue that LoadNext takes
 * from the front and refills at the back.
 */
#include "Game/Services/Adverts/FolderAdverts.h"

#include <algorithm>

#include "Engine/Async/Workers.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Text.h"
#include "Engine/Graphics/SvgSprite.h"
#include "Engine/Scene/Template.h"
#include "Game/Services/Adverts/AdvertCard.h"
#include "Game/Services/Device/Settings.h"

namespace quenrel {

namespace {

bool EndsIn(const Path& file, std::string_view ending) { return ToLowerInvariant(file.extension().string()) == ending; }

std::vector<Path> PicturesIn(const Path& folder) {
    std::vector<Path> files;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        if (entry.is_regular_file() && (EndsIn(entry, ".png") || EndsIn(entry, ".svg"))) files.push_back(entry);
    }
    // A directory is listed in no particular order, so sorting is what makes the turn of the
    // pictures predictable.
    std::ranges::sort(files);
    return files;
}

// None, and a log line, for one that is damaged or gone.
Task<std::shared_ptr<Sprite>> LoadPicture(Path file) {
    if (EndsIn(file, ".svg")) co_return LoadSvg(file.stem(), file, 0);
    try {
        std::optional<Bitmap> pixels = co_await Background([file] { return DecodePng(Files::Read(file)); });
        if (pixels) co_return Sprite::From(Texture::From(std::move(*pixels), Filter::Mipmap));
    } catch (const IoError&) {
    }
    LogWarning("[ADS_APD] Can't read the picture " + file.string());
    co_return nullptr;
}

}  // namespace

void FolderAdverts::Initialize(const std::string&) {
    if (!_settings->advertFolder.empty()) RunSafe(Start(), "[ADS_APD] Reading the folder of adverts");
}

Task<> FolderAdverts::Start() {
    _files = co_await Background([folder = _settings->advertFolder] { return PicturesIn(folder); });
    // Or short visits would all see the same one.
    std::ranges::rotate(_files, _files.begin() + Random::Range(0, static_cast<int>(_files.size())));
    co_await LoadNext();
    if (_loaded) Initialized.Raise();
}

Task<> FolderAdverts::LoadNext() {
    while (!_files.empty()) {
        const Path file = _files.front();
        _files.erase(_files.begin());
        _loaded = co_await LoadPicture(file);
        // A picture that loads goes to the back, so A, B, C becomes B, C, A. One that can't be
        // read stays out for the rest of the run, which also ends the loop when none is left.
        if (_loaded) co_return _files.push_back(file);
    }
}

void FolderAdverts::Show() {
    Dismiss();
    const TemplateRef source = Template::Load("UI/AdvertCard");
    if (!_loaded || !source) return ShowFailed.Raise();
    const AdvertCard* card = source->Instantiate<AdvertCard>();
    _card = &card->GetNode();
    _card->SurviveSceneLoads();
    // Emptying _loaded makes IsLoaded false until the next picture is there. Show fails in the
    // meantime, so it can't start a second LoadNext beside a running one.
    card->advertPicture->SetSprite(std::exchange(_loaded, nullptr));
    card->closeAdvertButton->Clicked.Subscribe(this, [this] {
        Dismiss();
        Closed.Raise();
    });
    Shown.Raise();
    RunSafe(LoadNext(), "[ADS_APD] Loading an advert");
}

void FolderAdverts::Dismiss() {
    if (_card) _card->Destroy();
}

}  // namespace quenrel
