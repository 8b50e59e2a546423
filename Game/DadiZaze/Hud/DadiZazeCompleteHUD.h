#pragma once

#include "Engine/UI/Canvas.h"
#include "Engine/UI/Graphic.h"
#include "Game/DadiZaze/Rules/DadiZazeResult.h"

namespace quenrel {

class ILocalizationService;
class ILocalizedTextApplier;

// How the battle ended, in one word that comes and goes.
class DadiZazeCompleteHUD : public Component {
public:
    void Construct(Camera* camera, ILocalizationService* localizationService,
                   ILocalizedTextApplier* localizedTextApplier);
    void Init(const DadiZazeResult& result);
    void Close();  // shrinks, and destroys itself

    FIELDS(_canvas, _content, _resultText, _resultContainer)

private:
    Ref<Canvas> _canvas;
    Ref<Node> _content;
    Ref<Label> _resultText;
    Ref<Node> _resultContainer;
    ILocalizationService* _localizationService = nullptr;
    ILocalizedTextApplier* _localizedTextApplier = nullptr;
};

}  // namespace quenrel
