#include "game/menus/lobby/UiLobbyController.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/render/Window.h"
#include "engine/ui/Label.h"
#include "game/backend/party/PrelobbyUser.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/hud/markers/UiHintDisplayer.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/lobby/PrelobbyController.h"

using NewMenus::Utils::GetText;

namespace
{

const engine::Registration<UiLobbyController> UI_LOBBY_CONTROLLER("UiLobbyController");

} // namespace

void UiLobbyController::Describe(engine::TypeDescription& outType)
{
	outType.Field("MatchType", &UiLobbyController::MatchType);
	outType.Field("QueueTime", &UiLobbyController::QueueTime);
	outType.Field("PlayerBoxes", &UiLobbyController::PlayerBoxes);
	outType.Field("Hints", &UiLobbyController::Hints);
	outType.Field("EstimatedWait", &UiLobbyController::EstimatedWait);
	outType.Operation("StartCounting", &UiLobbyController::StartCounting);
}

void UiLobbyController::HandleEnabled()
{
	engine::Window::SetKeepsAwake(true);
}

void UiLobbyController::HandleDisabled()
{
	engine::Window::SetKeepsAwake(false);
	m_HintRotation.Stop();
}

void UiLobbyController::SetMatchMode(const std::string& inMode)
{
	MatchType->SetText(inMode);
}

void UiLobbyController::SetData(bool inIsOwner, const std::vector<PrelobbyUser>& inPlayersList,
                                const std::string& inMode)
{
	SetMatchMode(inMode);
	EstimatedWait->SetText(GetText(GlobalStrings::StrLobbyEstimatedWait, "20"));
	for (std::size_t i = 0; i < PlayerBoxes.size(); ++i)
	{
		if (i < inPlayersList.size())
		{
			const PrelobbyUser& user = inPlayersList[i];
			PlayerBoxes[i]->SetBox(inIsOwner, i == 0, user.IconId, user.Name, user.RankdId, user.ElitePos);
		}
		else
		{
			PlayerBoxes[i]->SetNull();
		}
		// Members can't be removed any more.
		PlayerBoxes[i]->StartSeaching();
	}
}

void UiLobbyController::StartCounting()
{
	_timeCounter = 0;
	_tick = 0.0f;
	_isCounting = true;
	ShowQueueTime();
	m_HintRotation.Stop();
	m_HintRotation = StartTask(ShowHints());
}

void UiLobbyController::HandleUpdate()
{
	if (!_isCounting)
	{
		return;
	}
	_tick += engine::Time::Delta();
	if (_tick >= 1.0f)
	{
		++_timeCounter;
		_tick = 0.0f;
		ShowQueueTime();
	}
}

void UiLobbyController::ShowQueueTime()
{
	QueueTime->SetText(std::to_string(_timeCounter) + " " + GetText("HUD_ABBREVIATION_SECONDS"));
}

engine::Task UiLobbyController::ShowHints()
{
	while (Hints)
	{
		Hints->ShowNewHint();
		co_await engine::Seconds(static_cast<double>(Hints->HintDuration));
	}
}
