#include "game/hud/selection/CharacterSelectionHUDBase.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "game/hud/selection/BuildStats.h"
#include "game/hud/selection/SelectionRound.h"
#include "game/hud/status/ElementNamesHUD.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/presentation/cameras/CameraProfileManager.h"

void CharacterSelectionHUDBase::DescribeBase(engine::TypeDescription& outType)
{
	outType.Field("m_RoundText", &CharacterSelectionHUDBase::m_RoundText);
	outType.Field("m_RoundTimerText", &CharacterSelectionHUDBase::m_RoundTimerText);
	outType.Field("m_TimeText", &CharacterSelectionHUDBase::m_TimeText);
}

void CharacterSelectionHUDBase::HandleEnabled()
{
	InitRoundText();
	if (GameModeBase* mode = GameManager::CurrentGameMode())
	{
		Listen(mode->CHSConfirmationReceived, &CharacterSelectionHUDBase::CHSConfirmationReceived);
		Listen(mode->CHSShowSelectionReceived, &CharacterSelectionHUDBase::CHSShowSelectionReceived);
		Listen(mode->CHSChosenBuildReceived, &CharacterSelectionHUDBase::CHSChosenBuildReceived);
	}
}

std::string CharacterSelectionHUDBase::GetRound()
{
	return SelectionRound::GetRound();
}

std::string CharacterSelectionHUDBase::GetRoundName()
{
	return SelectionRound::GetRoundName();
}

std::string CharacterSelectionHUDBase::GetRoundNumber()
{
	return SelectionRound::GetRoundNumber();
}

void CharacterSelectionHUDBase::InitRoundText()
{
	BuildStats::SetText(m_RoundText, GetRoundName());
}

void CharacterSelectionHUDBase::InitRoundTimerText()
{
	BuildStats::SetText(m_RoundTimerText, SelectionRound::GetTimerText());
}

void CharacterSelectionHUDBase::StartCountdown()
{
	StartTask(SelectionRound::Countdown(m_TimeText, GameModeBase::SecondsOfCharacterSelection(), m_TaskID, [this] {
		engine::UiManager::Hide(ElementNamesHUD::SelectCharacter);
		engine::UiManager::Hide(ElementNamesHUD::SelectCharacter2);
		if (!CameraProfileManagerBase::IsPlayersView())
		{
			engine::UiManager::Show(ElementNamesHUD::MapBackground); // until the server has created the character
		}
		StartTask(ClearImages());
	}));
}

engine::Task CharacterSelectionHUDBase::ClearImages()
{
	// The server creates the character up to two seconds after the countdown. Then the HUD hides the picture. Without
	// it, players would see the level from another camera until then.
	co_await engine::Seconds(2.5);
	engine::UiManager::Hide(ElementNamesHUD::MapBackground);
	co_await engine::Seconds(1.0);
	engine::Scenes::Unload(Holder().Scene()->Name());
}
