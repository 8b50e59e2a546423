/*
 * Makes the battle's objects from prefabs and loads the figure templates of a set. The Create
 * methods share one helper that loads, checks and instantiates, so a wrong path fails there with a
 * clear message instead of as a null pointer later in the battle.
 */
#include "Game/DadiZaze/Battle/DadiZazeFactory.h"

#include "Game/DadiZaze/Battle/DadiZazeBattleManager.h"
#include "Game/DadiZaze/Battle/SimpleGhostPlayer.h"
#include "Game/DadiZaze/Battle/SimpleLineInput.h"
#include "Game/DadiZaze/Characters/DadiZazeCharacterController.h"
#include "Game/Infrastructure/Assets/IAssetProvider.h"

namespace quenrel {

// Throws if the prefab cannot be loaded or lacks the component T; the message names both the type
// and the path.
template <class T>
T* DadiZazeFactory::Create(const std::string& path, Node* parent) {
    const TemplateRef prefab = _assets->LoadAsset<Template>(path);
    if (!prefab || !prefab->Has<T>()) throw std::runtime_error("Can't load " + TypeName(typeid(T)) + " at " + path);
    return prefab->Instantiate<T>(parent);
}

SimpleLineInput* DadiZazeFactory::CreateInput(Camera* camera) {
    auto* input = Create<SimpleLineInput>("DadiZaze/Prefabs/LineInput");
    // The input gets its camera here, so callers receive it ready for use.
    input->Init(camera);
    return input;
}

SimpleGhostPlayer* DadiZazeFactory::CreateGhostPlayer(Node* ghostSpawnPoint) {
    return Create<SimpleGhostPlayer>("DadiZaze/Prefabs/EnemyGoast", ghostSpawnPoint);
}

DadiZazeBattleManager* DadiZazeFactory::CreateBattleManager() {
    return Create<DadiZazeBattleManager>("DadiZaze/Prefabs/DadiZazeBattleManager");
}

DadiZazeCharacterController* DadiZazeFactory::CreateCharacter(Node* spawnPoint, const std::string& path) {
    return Create<DadiZazeCharacterController>(path, spawnPoint);
}

std::vector<TemplateRef> ResourcesTemplateService::LoadPrefabs(const std::string& setId) {
    std::vector<TemplateRef> prefabs;
    for (const std::string& key : Resources::KeysBelow("DadiZaze/Templates/" + setId, ".xml")) {
        // A template that does not load is skipped, so the list may be shorter than the folder, or
        // empty.
        if (TemplateRef prefab = Template::Load(key)) prefabs.push_back(std::move(prefab));
    }
    return prefabs;
}

}  // namespace quenrel
