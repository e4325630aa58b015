/*
 * Shows a warning with the seconds left for an inactive player. While enabled, the panel is
 * reachable through a static pointer in NetDisconnectWarningEventListener. SetActive sets the time
 * and starts the countdown task, which lowers it to zero and then hides the panel.
 */
#include "game/hud/round/DisconnectWarningHUD.h"

#include "engine/core/Fields.h"
#include "engine/ui/Label.h"
#include "game/hud/round/NetDisconnectWarningEventListener.h"
#include "game/hud/status/ReadingSeconds.h"
#include "game/server/roster/InactivityManager.h"

namespace
{
const engine::Registration<DisconnectWarningHUD> DISCONNECT_WARNING_REGISTRATION("DisconnectWarningHUD");
} // namespace

void DisconnectWarningHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Template", &DisconnectWarningHUD::m_Template);
	outType.Field("m_CountdownDigits", &DisconnectWarningHUD::m_CountdownDigits);
}

void DisconnectWarningHUD::HandleEnabled()
{
	HUDBase::HandleEnabled();
	Show(false);
	NetDisconnectWarningEventListener::DisconnectWarningHud = this;
}

void DisconnectWarningHUD::HandleDisabled()
{
	HUDBase::HandleDisabled();
	NetDisconnectWarningEventListener::DisconnectWarningHud = nullptr;
}

void DisconnectWarningHUD::SetActive(bool inIsActive)
{
	// The time is the gap between the two limits: with 60 and 45 it would be 15 seconds.
	m_TimeLeft =
	    inIsActive ? InactivityManager::InactivityTolerance() - InactivityManager::InactivityWarningTolerance() : 0;
	if (!inIsActive)
	{
		m_Countdown.Stop();
		Show(false);
	}
	else if (!m_Countdown.IsRunning())
	{
		// A running countdown isn't started twice. It goes on from the new m_TimeLeft after its
		// current wait.
		m_Countdown = StartTask(CountDown());
	}
}

engine::Task DisconnectWarningHUD::CountDown()
{
	Show(m_TimeLeft >= 1);
	while (m_TimeLeft >= 1)
	{
		// The value is shown before it is lowered, so a time of 3 reads 3, 2, 1 and never 0.
		m_CountdownDigits->SetText(std::to_string(m_TimeLeft--));
		co_await ReadingSeconds(1.0); // the server doesn't wait for slow clients
	}
	Show(false);
}

void DisconnectWarningHUD::Show(bool inIsShown)
{
	m_Template->SetActive(inIsShown);
	m_CountdownDigits->Holder().SetActive(inIsShown);
}
