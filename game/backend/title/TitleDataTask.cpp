/*
 * Loads one key of the title data as JSON in a coroutine, and reads numbers out of JSON records
 * with a default.
 */
#include "game/backend/title/TitleDataTask.h"

#include "engine/core/Log.h"
#include "game/backend/services/ActionResults.h"
#include "game/backend/services/BackendService.h"

engine::Task ReadTitleDataKey(std::string inKey, std::function<void(const Json&)> inRead,
                              std::function<void(bool inIsLoaded)> inOnDone)
{
	const auto result = std::make_shared<PlayFabActionResult<TitleDataResult>>();
	const PendingAction<TitleDataResult> action(result);
	BackendService::Current().GetTitleData({}, action.OnResult(), action.OnError());
	engine::Until isOver(action.IsOver());
	co_await isOver;
	inOnDone(false);
	// A failed request and a missing key end alike: inOnDone has had its false and gets no second
	// call.
	const std::string* text = result->m_IsSuccessful ? result->m_ActionResult->Data.Find(inKey) : nullptr;
	if (text == nullptr)
	{
		co_return;
	}
	try
	{
		// If inRead throws, the catch logs the key and inOnDone(true) is skipped.
		inRead(Json::Parse(*text).value_or(Json()));
		inOnDone(true);
	}
	catch (const std::exception& error)
	{
		engine::Log::Warning("TitleData " + inKey + ": " + error.what());
	}
}

float TitleDataRecord::NumberOr(const Json& inRecord, const char* inName, float inDefault)
{
	const Json* value = inRecord.Find(inName);
	const std::optional<double> number = value != nullptr ? value->Number() : std::nullopt;
	return number ? static_cast<float>(*number) : inDefault;
}
