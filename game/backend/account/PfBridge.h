#pragma once

#include "engine/core/Trackable.h"

#include <string>

namespace engine
{
class UiNotice;
}

// Tells the player of what went wrong with the servers. Whoever closes the message starts the game anew.
class PfBridge
{
public:
	static constexpr const char* DefaultErrorMessageTemplate = "Error Notification";

	// Texts in the player's language. Empty ones, and an empty name of the notice's template, stand for the usual.
	static void PerformError(const std::string& inMessage = {}, const std::string& inTitle = {},
	                         const std::string& inTemplate = {});
	// Takes the message away, and the game goes on.
	static void HideNotification();

private:
	static void HandleHidden();

	static inline engine::Ref<engine::UiNotice> s_Notification;
	static inline bool s_IsManualHide = false;
};
