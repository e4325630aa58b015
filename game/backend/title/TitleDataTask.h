#pragma once

#include "engine/core/Task.h"
#include "game/core/data/JsonRecord.h"

#include <functional>
#include <optional>
#include <string>

// Loads the title data for a single key. inRead gets the value, or null if the text is not JSON; it is not called if
// the key is missing. inOnDone is called with false, and again with true once inRead has succeeded.
engine::Task ReadTitleDataKey(std::string inKey, std::function<void(const Json&)> inRead,
                              std::function<void(bool inIsLoaded)> inOnDone);

// Members of a JSON record in the title data.
namespace TitleDataRecord
{

// Returns the default if the value is missing or not a number.
float NumberOr(const Json& inRecord, const char* inName, float inDefault);

// Throws a JsonError if the value is missing or of another type.
template <class T>
T Require(const Json& inRecord, const char* inName)
{
	const Json* value = inRecord.Find(inName);
	T result{};
	JsonRecord::Read(value != nullptr ? *value : Json(), result);
	return result;
}

} // namespace TitleDataRecord
