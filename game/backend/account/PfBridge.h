#pragma once

#include "engine/core/Trackable.h"

#include <functional>
#include <string>

namespace engine
{
class UiNotice;
}
struct BackendError;
struct CloudScriptResult;
class Json;
class LoadReport;

// Error handling for backend requests. Errors show the player a message; closing it restarts the game, which reloads
// all data. After a refused action the game goes on. Several errors at a time show one message.
class PfBridge
{
public:
	static constexpr const char* DefaultErrorMessageTemplate = "Error Notification";

	// Localized texts. Empty arguments select the default texts and the default template.
	static void PerformError(const std::string& inMessage = {}, const std::string& inTitle = {},
	                         const std::string& inTemplate = {});
	static void PlayFabErrorForce() { PerformError(); }
	// Default error callback for backend requests. Shows nothing during a match.
	static void PlayFabErrorCallback(const BackendError& inError);
	// For requests that are repeated soon anyway: ignores a missing response.
	static void PollErrorCallback(const BackendError& inError);
	// For requests that belong to a load: also marks that part of the load as failed.
	static std::function<void(const BackendError&)> ErrorCallbackOf(const LoadReport& inReport);
	// Whether a cloud function failed or its result contains an error. Shows it to the player.
	static bool IsRefused(const CloudScriptResult& inResult);
	// Like `IsRefused`, but shows nothing.
	static bool HasRefused(const CloudScriptResult& inResult);
	// Tells the player that an action was refused; the game goes on. inReason is a text key.
	static void ShowRefusal(const char* inReason = nullptr);

	// Closes the notice of a refused action, and the error message without restarting the game.
	static void HideNotification();

	// --- Not called yet ---
	// Whether the result of a cloud function contains an error. Shows it to the player.
	static bool CheckForCallbackError(const Json& inResult);

private:
	// Only in the menu: a running match goes on, and a server has no player to tell.
	static void ReportFailure();
	static void RestarApp();

	static bool IsInMenu();

	static inline engine::Ref<engine::UiNotice> s_Notification;
	static inline engine::Ref<engine::UiNotice> s_Refusal;
	static inline bool s_IsManualHide = false;
};
