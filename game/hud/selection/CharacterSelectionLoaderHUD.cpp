#include "game/hud/selection/CharacterSelectionLoaderHUD.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "game/hud/status/ReadingSeconds.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"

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
	const GameModeBase* mode = GameManager::CurrentGameMode();
	if (mode != nullptr && mode->GameState() == GameModeBase::GameModeState::Stats)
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
