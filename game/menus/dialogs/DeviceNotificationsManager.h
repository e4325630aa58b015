#pragma once

#include "game/core/scene/Singleton.h"

#include <cstdint>
#include <string>
#include <vector>

// Reminds a player who is away of his safes. Whatever is due is planned when he leaves and called off when he returns.
class DeviceNotificationsManager final : public Singleton<DeviceNotificationsManager>
{
public:
	// The reminders' ids.
	enum class MessageType : int
	{
		FreeSafe = 0,
		SafeDrill = 1,
		ForgotDrill = 2
	};

	static constexpr const char* NotificationKey = "Notification_"; // of the preferences that remember what is planned

	bool UserEnabled = true; // follows the player's setting

	// Nobody has to be asked on this platform.
	static bool IsRegistered() { return true; }
	static void RegisterForNotif() {}
	static void ShowNotificationPrompt() {}

	void AddNotification(int inId);
	// Takes over what an earlier run has left planned.
	void InitialCheck();
	void CancelAllNotifications();
	void ScheduleNotifications();
	void OnPause(bool inIsPaused);

	void HandleCreated() override;

	static void Describe(engine::TypeDescription&) {}

private:
	void ScheludeFreeSafes();
	void ScheludeDrillingSafe();
	void ScheludeForgotDrilling();
	void Remind(MessageType inType, std::int64_t inDelayMs, const std::string& inMessage);
	void HandleFocused(bool inIsFocused) { OnPause(!inIsFocused); }

	std::vector<int> _allNotifications; // planned ones
};
