/*
 * Declares the factory that builds a battle's objects from prefabs, the service that finds figure
 * templates among the resources, and plain data for figures given as points.
 */
#pragma once

#include "Game/DadiZaze/Battle/IDadiZazeServices.h"

namespace quenrel {

class IAssetProvider;

class DadiZazeFactory : public IDadiZazeFactory {
public:
    explicit DadiZazeFactory(IAssetProvider* assets) : _assets(assets) {}

    SimpleLineInput* CreateInput(Camera* camera) override;
    SimpleGhostPlayer* CreateGhostPlayer(Node* ghostSpawnPoint) override;
    DadiZazeBattleManager* CreateBattleManager() override;
    DadiZazeCharacterController* CreateCharacter(Node* spawnPoint, const std::string& path) override;

private:
    // Defined in the .cpp file, so it can only be used for types created there.
    template <class T>
    T* Create(const std::string& path, Node* parent = nullptr);

    // Not owned; it has to outlive the factory, which uses it on each Create.
    IAssetProvider* _assets;
};

class ResourcesTemplateService : public IDadiZazeTemplateService {
public:
    std::vector<TemplateRef> LoadPrefabs(const std::string& setId) override;
};

// A set of figures given by their points.
struct SpellTemplate {
    int Id = 0;
    std::vector<Vec3> Points;
    float BaseDamage = 2;
    FIELDS(Id, Points, BaseDamage)
};
struct SpellTemplatePack {
    std::vector<SpellTemplate> Templates;
    FIELDS(Templates)
};

}  // namespace quenrel
