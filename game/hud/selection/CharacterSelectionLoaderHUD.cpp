#include "game/hud/selection/CharacterSelectionLoaderHUD.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/ui/UiManager.h"
#include "game/hud/status/ElementNamesHUD.h"
#include "game/hud/status/ReadingSeconds.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"

#include <utility>

namespace
{

const engine::Registration<CharacterSelectionLoaderHUD>
    CHARACTER_SELECTION_LOADER_HUD_REGISTRATION("CharacterSelectionLoaderHUD");

constexpr float SECONDS_AFTER_THE_ROUND = 5.0f;

} // namespace

void CharacterSelectionLoaderHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Scene", &CharacterSelectionLoaderHUD::m_Scene);
}

void CharacterSelectionLoaderHUD::HandleStarted()
{
	// Players who join a running match also choose a character.
	if (GameManager::CurrentGameMode() != nullptr)
	{
		LoadOnce();
	}
}

void CharacterSelectionLoaderHUD::OnGameStateChange()
{
	HUDBase::OnGameStateChange();
	const GameModeBase& mode = *GameManager::CurrentGameMode();
	if (mode.IsShowingResults() && std::exchange(m_IsRound, false))
	{
		// The player may have joined so late that they are still choosing. That selection would unload the scene at its
		// own end, when the server has already made the offer for the next round.
		engine::UiManager::Hide(ElementNamesHUD::MapBackground);
		engine::Scenes::Unload(m_Scene);
	}
	m_IsRound = m_IsRound || mode.IsRound();
	if (mode.GameState() == GameModeBase::GameModeState::Stats)
	{
		StartTask(LoadCharacterSelection());
	}
}

engine::Task CharacterSelectionLoaderHUD::LoadCharacterSelection()
{
	// The server's offer arrives a moment later, and would be lost if the scene was not loaded by then.
	co_await ReadingSeconds(SECONDS_AFTER_THE_ROUND);
	LoadOnce();
}

void CharacterSelectionLoaderHUD::LoadOnce()
{
	if (!engine::Scenes::IsLoaded(m_Scene))
	{
		engine::Scenes::Load(m_Scene, engine::SceneLoad::Additive);
	}
}
