/*
 * Keeps the game mode's casual flag in step with two toggles. Enabling the component sets the mode
 * once from the casual toggle, then connects both toggles to callbacks that each write a fixed
 * value.
 */
#include "unused/backend/matchmaking/CasualToggleManager.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/ui/Toggle.h"
#include "game/defs/match/GameMode.h"

using GameDefs::GameMode;

namespace
{

const engine::Registration<CasualToggleManager> CASUAL_TOGGLE_MANAGER("CasualToggleManager");

} // namespace

void CasualToggleManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_CasualToggle", &CasualToggleManager::m_CasualToggle);
	outType.Field("m_RankedToggle", &CasualToggleManager::m_RankedToggle);
}

// Sets the mode before listening, so that it matches the toggles even if the player touches
// neither. The ranked toggle is not read: a casual toggle that is off means ranked.
void CasualToggleManager::HandleEnabled()
{
	GameMode::SetIsCasual(m_CasualToggle->IsOn());
	engine::Log::Information("Game Mode set to " + std::string(engine::EnumName(GameMode::ModeType())));
	Listen(m_CasualToggle->OnValueChanged, &CasualToggleManager::ChooseCasual);
	Listen(m_RankedToggle->OnValueChanged, &CasualToggleManager::ChooseRanked);
}

// Called for any change of a toggle, on or off. If both change, the last callback wins.
void CasualToggleManager::ChooseCasual(bool)
{
	GameMode::SetIsCasual(true);
	engine::Log::Information("Set to casual");
}

void CasualToggleManager::ChooseRanked(bool)
{
	GameMode::SetIsCasual(false);
	engine::Log::Information("Set to ranked");
}
