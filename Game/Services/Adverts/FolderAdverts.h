// The PNG and SVG pictures of the folder that is set, in turn, each on a card. Without any it never gets ready.
#pragma once

#include <memory>
#include <vector>

#include "Engine/Async/Task.h"
#include "Engine/Data/Files.h"
#include "Engine/Services/AdMediation.h"

namespace quenrel {

class Node;
class Sprite;
struct Settings;

class FolderAdverts : public IAdMediation {
public:
    explicit FolderAdverts(const Settings* settings) : _settings(settings) {}

    void Initialize(const std::string& appKey) override;  // a folder asks for no key
    bool IsLoaded() const override { return _loaded != nullptr; }
    void Show() override;
    void Dismiss() override;

private:
    Task<> Start();
    Task<> LoadNext();

    const Settings* _settings;
    std::vector<Path> _files;  // the next one first
    std::shared_ptr<Sprite> _loaded;
    Ref<Node> _card;
};

}  // namespace quenrel
