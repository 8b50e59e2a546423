#pragma once

#include "Engine/Async/Cancel.h"
#include "Game/DrawingLibrary/Menu/MainMenuPreviewEntry.h"

namespace quenrel {

class Node;
class PreviewGroupView;

// Makes and fills the main menu's tiles for its grid.
class IMainMenuPreviewGridAdapter {
public:
    virtual ~IMainMenuPreviewGridAdapter() = default;
    virtual PreviewGroupView* CreateView(const MainMenuPreviewEntry& entry, Node* parent) = 0;
    virtual void BindView(PreviewGroupView* view, int index, const MainMenuPreviewEntry& entry, float width,
                          float height, CancelToken ct) = 0;
    virtual void UnbindView(PreviewGroupView* view) = 0;
};

}  // namespace quenrel
