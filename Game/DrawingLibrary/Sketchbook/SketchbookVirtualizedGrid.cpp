/*
 * Shows the saved drawings on reused cards and loads their previews in the background. The base
 * grid works through MakeTile, BindTile and UnbindTile. BindTile starts a load that may finish
 * after its card has moved on to another drawing, so each load carries the bind version it was
 * started for. Initialize must come before the first tap, since the cards call its two callbacks.
 */
#include "Game/DrawingLibrary/Sketchbook/SketchbookVirtualizedGrid.h"

#include "Engine/Async/Workers.h"
#include "Engine/Data/Files.h"
#include "Game/DrawingLibrary/Tiles/SavedDrawingPreviewItemView.h"

namespace quenrel {

namespace {

// The game's own previews are 256 pixels wide and take some kilobytes.
constexpr int kLargestPreview = 1024;
// 8 << 20 is 8,388,608 bytes, checked before the file is read into memory.
constexpr uintmax_t kLargestPreviewFile = 8 << 20;

// None when the file is missing, damaged or huge.
std::optional<Bitmap> ReadPreview(const Path& file) {
    std::error_code error;
    // With the error code passed in, a missing file is reported here without an exception.
    if (std::filesystem::file_size(file, error) > kLargestPreviewFile || error) return std::nullopt;
    try {
        std::optional<Bitmap> picture = DecodePng(Files::Read(file));
        // The longer side counts: a picture of 2000 by 2 pixels is refused.
        if (picture && std::max(picture->width, picture->height) <= kLargestPreview) return picture;
    } catch (const IoError&) {
    }
    return std::nullopt;
}

}  // namespace

SketchbookVirtualizedGrid::SketchbookVirtualizedGrid() {
    _spacing = 25;
    _extraRows = 1;
    _maxActivationsPerFrame = 4;
}

void SketchbookVirtualizedGrid::Initialize(Tap onClick, Tap onDetailsRequested) {
    _onClick = std::move(onClick);
    _onDetailsRequested = std::move(onDetailsRequested);
    Start();
}

void SketchbookVirtualizedGrid::SetItems(std::vector<SavedDrawingPreviewData> items) {
    // The tiles go back before _items changes, because they are bound by their index into it.
    ReturnAllTiles();
    _items = std::move(items);
    std::erase_if(_items, [](const auto& item) { return item.Id.empty() || item.PreviewFileName.empty(); });
    ShowItems();
}

bool SketchbookVirtualizedGrid::RemoveItem(const std::string& drawingId) {
    const auto item = std::ranges::find(_items, drawingId, &SavedDrawingPreviewData::Id);
    // An unknown id leaves the tiles as they are.
    if (item == _items.end()) return false;
    ReturnAllTiles();
    _items.erase(item);
    ShowItems();
    return true;
}

Node* SketchbookVirtualizedGrid::MakeTile(int, Node& parent) {
    if (!_tile || !_tile->Has<SavedDrawingPreviewItemView>()) return nullptr;
    auto* view = _tile->Instantiate<SavedDrawingPreviewItemView>(&parent);
    // The id comes with the event, so a tile bound to another drawing needs no new subscription.
    view->Click.Subscribe(this, [this](const std::string& id) { _onClick(id); });
    view->DetailsRequested.Subscribe(this, [this](const std::string& id) { _onDetailsRequested(id); });
    return &view->GetNode();
}

void SketchbookVirtualizedGrid::BindTile(Node& tile, int index, Vec2) {
    const SavedDrawingPreviewData& item = _items[static_cast<size_t>(index)];
    auto* view = tile.Get<SavedDrawingPreviewItemView>();
    view->SetPlace(index);
    RunSafe(LoadPreviewAsync(view, view->BindVirtualized(item.Id, item.Neon), item.PreviewFileName),
            "[SketchbookVirtualizedGrid] Failed to read a preview");
}

void SketchbookVirtualizedGrid::UnbindTile(Node& tile) { tile.Get<SavedDrawingPreviewItemView>()->UnbindVirtualized(); }

Task<> SketchbookVirtualizedGrid::LoadPreviewAsync(Ref<SavedDrawingPreviewItemView> view, int bindVersion,
                                                   std::string previewFileName) {
    // The name comes from a file, and never leads out of the folder.
    std::optional<Bitmap> picture = co_await Background(
        [file = Files::DataFolder() / Path(previewFileName).filename()] { return ReadPreview(file); });
    // While the file was being read, the card may have been destroyed or bound to another drawing,
    // and the old picture must not appear there.
    if (!picture || !view || !view->IsBindVersionCurrent(bindVersion)) co_return;
    view->RenderOwned(Sprite::From(Texture::From(std::move(*picture))));
}

}  // namespace quenrel
