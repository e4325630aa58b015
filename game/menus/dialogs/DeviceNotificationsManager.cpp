/*
 * Schedules up to three local reminders about safes when the game loses focus and cancels them
 * when it regains it. Focus changes arrive in OnPause, which clears the old reminders before
 * scheduling new ones from the player and title data. Remind passes a reminder to the service and
 * records its ID in _allNotifications and in the preferences. The preference keys let InitialCheck
 * find the IDs again after a restart, so that a later OnPause can cancel them.
 */
#include "game/menus/dialogs/DeviceNotificationsManager.h"

#include "engine/core/Application.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/Storage.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/OutsideServices.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/safes/UiSafe.h"
#include "game/settings/options/GameSettings.h"

#include <algorithm>

using engine::Log;
using engine::Preferences;
using NewMenus::Utils::GetText;

namespace
{

const engine::Registration<DeviceNotificationsManager> DEVICE_NOTIFICATIONS_MANAGER("DeviceNotificationsManager");

constexpr const char* TITLE = "Tarrowin";
constexpr std::int64_t FORGOTTEN_DRILL_DELAY = 300'000; // milliseconds

std::string KeyOf(int inId)
{
	return DeviceNotificationsManager::NotificationKey + std::to_string(inId);
}

// True if the slot holds a safe (Id 0 or more) that isn't marked as finished. A slot without a
// finished flag counts as unfinished.
bool WaitsForDrill(int inSlot)
{
	const bool* isFinished = PfPlayerData::Drilling.IsSlotFinished(inSlot);
	return PfPlayerData::SafeSlots[static_cast<std::size_t>(inSlot)].Id >= 0 && (isFinished == nullptr || !*isFinished);
}

} // namespace

void DeviceNotificationsManager::HandleCreated()
{
	UserEnabled = Settings::GameSettings::m_ShowNotifications.Value();
	OnPause(false);
	Holder().SurviveSceneLoads();
	Singleton::HandleCreated();
	InitialCheck();
	engine::Application::OnFocused.Add(this, &DeviceNotificationsManager::HandleFocused);
}

void DeviceNotificationsManager::AddNotification(int inId)
{
	// The stored 0 has no meaning; InitialCheck tests just whether the key exists.
	Preferences::SetNumber(KeyOf(inId), 0);
	_allNotifications.push_back(inId);
}

void DeviceNotificationsManager::InitialCheck()
{
	_allNotifications.clear();
	// These are the values of MessageType. A new type has to be added here too, or its reminder
	// can't be cancelled after a restart.
	for (const int id : {0, 1, 2})
	{
		if (Preferences::Has(KeyOf(id)))
		{
			_allNotifications.push_back(id);
		}
	}
}

void DeviceNotificationsManager::CancelAllNotifications()
{
	for (const int id : _allNotifications)
	{
		if (auto* service = ReminderService::Current())
		{
			service->Cancel(id);
		}
		Preferences::Delete(KeyOf(id));
	}
	_allNotifications.clear();
}

void DeviceNotificationsManager::OnPause(bool inIsPaused)
{
	if (auto* service = ReminderService::Current())
	{
		service->ClearShown();
	}
	// Also needed before scheduling: it empties the list, so a second loss of focus doesn't record
	// the same IDs twice.
	CancelAllNotifications();
	if (inIsPaused)
	{
		ScheduleNotifications();
	}
}

// --- Scheduling ---

void DeviceNotificationsManager::ScheduleNotifications()
{
	// The functions below dereference ServerTime without a check, so this condition has to stay in
	// front of them.
	if (PfPlayerData::UserDataReceived && UserEnabled && PfGameData::ServerTime)
	{
		ScheludeFreeSafes();
		ScheludeDrillingSafe();
		ScheludeForgotDrilling();
	}
}

// For the second free safe; the first one needs no notification.
void DeviceNotificationsManager::ScheludeFreeSafes()
{
	if (PfGameData::SafesData.empty())
	{
		return;
	}
	const std::int64_t passed = PfGameData::ServerTime->GetTimeMs() - PfPlayerData::FreeSafeTimer;
	// Two drill times, counted from FreeSafeTimer. With a drill time of 4 hours and 1 hour passed,
	// the reminder is due in 2 * 4 - 1 = 7 hours. After 9 hours the result is -1, and none is
	// scheduled.
	const std::int64_t delay = 2 * PfGameData::SafesData.front().DrillTimeMs - passed;
	if (delay > 0)
	{
		Remind(MessageType::FreeSafe, delay, GetText(GlobalStrings::StrNotificationFreeCheest));
	}
}

void DeviceNotificationsManager::ScheludeDrillingSafe()
{
	const Drilling& drilling = PfPlayerData::Drilling;
	if (drilling.Id < 0)
	{
		return;
	}
	// An index out of range makes at() throw, for example a kind of -1, which turns into a huge
	// size_t. The error is logged here so that it doesn't leave the focus handler.
	try
	{
		if (UiSafe::CalculateState(drilling.Id) == UiSafe::SafeState::OnCountDown)
		{
			const int kind = PfPlayerData::SafeSlots.at(static_cast<std::size_t>(drilling.Id)).Id;
			const std::int64_t end =
			    drilling.StartTime + PfGameData::SafesData.at(static_cast<std::size_t>(kind)).DrillTimeMs;
			Remind(MessageType::SafeDrill, end - PfGameData::ServerTime->GetTimeMs(),
			       GetText(GlobalStrings::StrNotificationSafeUnlocked, NewMenus::Utils::StrGetSafeName(kind)));
		}
	}
	catch (const std::exception& error)
	{
		Log::Exception("Scheduling the safe drill reminder", error);
	}
}

void DeviceNotificationsManager::ScheludeForgotDrilling()
{
	const int slots = static_cast<int>(std::min<std::size_t>(PfPlayerData::SafeSlots.size(), 4));
	// Runs only while no safe is being drilled, so this reminder and the one for a running drill
	// exclude each other. The first waiting slot is enough, because the message names no slot.
	for (int slot = 0; slot < slots && PfPlayerData::Drilling.Id < 0; ++slot)
	{
		if (WaitsForDrill(slot))
		{
			Remind(MessageType::ForgotDrill, FORGOTTEN_DRILL_DELAY,
			       GetText(GlobalStrings::StrNotificationSafeToUnlock));
			return;
		}
	}
}

void DeviceNotificationsManager::Remind(MessageType inType, std::int64_t inDelayMs, const std::string& inMessage)
{
	// The enum value is both the service's ID and the end of the preference key: SafeDrill gives 1
	// and "Notification_1".
	const int id = static_cast<int>(inType);
	Log::Information("Reminder due in " + std::to_string(inDelayMs / 1000) + " s: " + inMessage);
	if (auto* service = ReminderService::Current())
	{
		service->Schedule(id, inDelayMs, TITLE, inMessage);
	}
	AddNotification(id);
}
