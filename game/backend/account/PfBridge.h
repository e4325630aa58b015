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

// Tells the player of what went wrong with the servers. Whoever closes the message starts the game anew, which loads
// everything again; only a mere refusal lets it go on. Failures that come together show one message.
class PfBridge
{
public:
	static constexpr const char* DefaultErrorMessageTemplate = "Error Notification";

	// Texts in the player's language. Empty ones, and an empty name of the notice's template, stand for the usual.
	static void PerformError(const std::string& inMessage = {}, const std::string& inTitle = {},
	                         const std::string& inTemplate = {});
	static void PlayFabErrorForce() { PerformError(); }
	// For the requests to the backend. A match that is running goes on whatever becomes of them.
	static void PlayFabErrorCallback(const BackendError& inError);
	// The same for what is asked or written again before long: when nobody answers, the next time will do.
	static void PollErrorCallback(const BackendError& inError);
	// The same for a request of a load, which has failed with it.
	static std::function<void(const BackendError&)> ErrorCallbackOf(const LoadReport& inReport);
	// Whether a function's own result says that it refused. Then the player is told.
	static bool CheckForCallbackError(const Json& inResult);
	// The same, also for a function that came to grief.
	static bool IsRefused(const CloudScriptResult& inResult);
	// The same without a word to the player.
	static bool HasRefused(const CloudScriptResult& inResult);
	// What he did does not count, and the game goes on without it. The reason is a text's key.
	static void TellRefusal(const char* inReason = nullptr);

	// Takes the message away, and the game goes on.
	static void HideNotification();

private:
	// A match that is running goes on, and a server has nobody to tell.
	static void ReportFailure();
	static void RestarApp();

	static bool IsInMenu();

	static inline engine::Ref<engine::UiNotice> s_Notification;
	static inline engine::Ref<engine::UiNotice> s_Refusal;
	static inline bool s_IsManualHide = false;
};
