#pragma once

#include "game/core/scene/Singleton.h"

#include <cstdint>
#include <string>
#include <vector>

// Local notifications about safes: scheduled when the player leaves the game, cancelled when they return.
class DeviceNotificationsManager final : public Singleton<DeviceNotificationsManager>
{
public:
	// Notification IDs.
	enum class MessageType : int
	{
		FreeSafe = 0,
		SafeDrill = 1,
		ForgotDrill = 2
	};

	static constexpr const char* NotificationKey = "Notification_"; // preference key prefix for scheduled notifications

	bool UserEnabled = true; // follows the player's setting

	// This platform doesn't ask for permission.
	static bool IsRegistered() { return true; }
	static void RegisterForNotif() {}
	static void ShowNotificationPrompt() {}

	void AddNotification(int inId);
	// Loads the IDs that an earlier run of the game has scheduled.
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

	std::vector<int> _allNotifications; // IDs of the scheduled ones
};
