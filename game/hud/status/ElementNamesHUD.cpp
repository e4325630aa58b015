#include "game/hud/status/ElementNamesHUD.h"

#include "engine/core/SceneObject.h"
#include "engine/ui/UiManager.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"

void ElementNamesHUD::Hide(std::string_view inName, const engine::Component* inInside)
{
	engine::UiManager::Hide(inName, inInside == nullptr || !inInside->Holder().IsActive());
}

bool ElementNamesHUD::IsSelectingCharacter()
{
	return engine::UiManager::IsVisible(SelectCharacter) || engine::UiManager::IsVisible(SelectCharacter2);
}

void ElementNamesHUD::ShowInRound(std::string_view inName)
{
	const GameModeBase* mode = GameManager::CurrentGameMode();
	if ((mode == nullptr || mode->IsRound()) && !IsSelectingCharacter())
	{
		engine::UiManager::Show(inName);
	}
}
