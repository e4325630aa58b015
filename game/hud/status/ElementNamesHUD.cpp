#include "game/hud/status/ElementNamesHUD.h"

#include "engine/core/SceneObject.h"
#include "engine/ui/UiManager.h"

void ElementNamesHUD::Hide(std::string_view inName, const engine::Component* inInside)
{
	engine::UiManager::Hide(inName, inInside == nullptr || !inInside->Holder().IsActive());
}
