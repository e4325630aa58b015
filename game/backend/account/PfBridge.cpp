/*
 * Turns failed requests and refused cloud functions into at most one visible message. The error
 * callbacks log and pass through `ReportFailure`, which calls `PerformError` only in the menu;
 * closing that message runs `RestarApp`. The notices in `s_Notification` and `s_Refusal` are
 * shared state that suppresses further ones, and `s_IsManualHide` tells a closing by the program
 * from one by the player.
 */
#include "game/backend/account/PfBridge.h"

#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/net/Network.h"
#include "engine/ui/UiManager.h"
#include "game/assets/startup/AppRestart.h"
#include "game/assets/startup/LoadingScreen.h"
#include "game/backend/protocol/BackendRecords.h"
#include "game/backend/services/LoadReport.h"
#include "game/core/data/JsonRecord.h"
#include "game/core/text/TextBase.h"
#include "game/defs/match/GlobalStrings.h"

using engine::Log;
using TextLocalization::TextBase;

namespace
{

// Error flag that the result of any cloud function may contain.
struct ErrorCatch
{
	bool Error = false;

	void Members(JsonMembers& ioMembers) { ioMembers("Error", Error); }
};

bool SaysError(const Json& inResult)
{
	// A result that is not an object, such as null or a number, can't contain the flag and counts
	// as no error.
	if (inResult.As<Json::Object>() == nullptr)
	{
		return false;
	}
	ErrorCatch result;
	try
	{
		JsonRecord::Read(inResult, result);
	}
	catch (const JsonError& error)
	{
		// A result that can't be parsed is logged; the failure to parse does not itself count as a
		// refusal.
		Log::Warning("Failed to parse: " + inResult.Write() + " " + error.what());
	}
	return result.Error;
}

std::string TextOr(const std::string& inText, const char* inKey)
{
	return !inText.empty() ? inText : TextBase::GetRaw(inKey).value_or("");
}

} // namespace

void PfBridge::PerformError(const std::string& inMessage, const std::string& inTitle, const std::string& inTemplate)
{
	Log::Warning("error");
	// One message at a time. Errors after the player has closed it no longer matter: the game is restarting.
	if (s_Notification || AppRestart::IsRestarting())
	{
		return;
	}
	engine::NoticeRequest notice;
	notice.Title = TextOr(inTitle, GlobalStrings::ErrorSyncTitle);
	notice.Message = TextOr(inMessage, GlobalStrings::ErrorSyncMessage);
	notice.Template = inTemplate.empty() ? DefaultErrorMessageTemplate : inTemplate;
	notice.OnHidden = RestarApp;
	LoadingScreen::ActivateCamera();
	s_Notification = engine::UiManager::ShowNotice(notice);
}

void PfBridge::PlayFabErrorCallback(const BackendError& inError)
{
	// Warnings, not errors: the backend or the network may be down.
	Log::Warning("ERROR: " + inError.Name + ", " + inError.Message);
	Log::Warning("ERROR: " + inError.GenerateErrorReport());
	Log::Warning("ERROR FULL: " + inError.ToText());
	ReportFailure();
}

void PfBridge::PollErrorCallback(const BackendError& inError)
{
	if (inError.Code != BackendError::NoResponse)
	{
		PlayFabErrorCallback(inError);
	}
}

bool PfBridge::IsInMenu()
{
	return !engine::Network::IsConnected() && !engine::Network::IsServer();
}

void PfBridge::ReportFailure()
{
	if (IsInMenu())
	{
		PerformError();
	}
}

std::function<void(const BackendError&)> PfBridge::ErrorCallbackOf(const LoadReport& inReport)
{
	// Copies the report into the callback, because the reference may be gone by the time the
	// response arrives.
	return [report = inReport](const BackendError& inError) {
		PlayFabErrorCallback(inError);
		report.Failed();
	};
}

bool PfBridge::CheckForCallbackError(const Json& inResult)
{
	const bool isRefused = SaysError(inResult);
	if (isRefused)
	{
		ReportFailure();
	}
	return isRefused;
}

bool PfBridge::HasRefused(const CloudScriptResult& inResult)
{
	// A cloud function can fail in two ways: it did not run properly, which sets `Error`, or it
	// ran and put the flag into its own result.
	if (!inResult.Error)
	{
		return SaysError(inResult.FunctionResult);
	}
	Log::Warning("ERROR: " + inResult.FunctionName + ": " + inResult.Error->Error + ", " + inResult.Error->Message);
	return true;
}

bool PfBridge::IsRefused(const CloudScriptResult& inResult)
{
	const bool isRefused = HasRefused(inResult);
	if (isRefused)
	{
		ReportFailure();
	}
	return isRefused;
}

void PfBridge::ShowRefusal(const char* inReason)
{
	// An error message takes precedence, since it ends in a restart, and a second refusal does not
	// stack on the first.
	if (IsInMenu() && !s_Refusal && !s_Notification && !AppRestart::IsRestarting())
	{
		engine::NoticeRequest notice;
		notice.Template = DefaultErrorMessageTemplate;
		notice.Title = TextOr({}, GlobalStrings::RefusedTitle);
		notice.Message = TextOr({}, inReason != nullptr ? inReason : GlobalStrings::RefusedMessage);
		s_Refusal = engine::UiManager::ShowNotice(notice);
	}
}

void PfBridge::RestarApp()
{
	s_Notification = nullptr;
	if (!s_IsManualHide)
	{
		AppRestart::RestarApp();
	}
	// Reset after each closing, so that the next message closed by the player restarts the game
	// again.
	s_IsManualHide = false;
}

void PfBridge::HideNotification()
{
	if (s_Refusal)
	{
		s_Refusal->Hide();
	}
	// Works on a local copy, because hiding can run `RestarApp`, which clears `s_Notification`
	// before `Destroy` is reached.
	if (const engine::Ref<engine::UiNotice> notification = s_Notification)
	{
		// Must be set before `Hide`, or `RestarApp` would take this for the player's closing and
		// restart the game.
		s_IsManualHide = true;
		notification->Hide();
		notification->Holder().Destroy();
	}
}
