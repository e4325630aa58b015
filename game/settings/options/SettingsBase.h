#pragma once

#include "game/core/messages/SmartValue.h"

#include <optional>
#include <string>

namespace DataParsing
{
class DataNode;
}

namespace Settings
{

// A group of the settings file. The options themselves are static observed values of the group's class, so that
// everybody can read and follow them; an object only loads and saves.
class SettingsBase
{
public:
	template <class T>
	using Value = SmartData::Observed::SmartValueStruct<T>;

	virtual ~SettingsBase() = default;

	// Without a node, or where it lacks an option or holds nonsense, the values stay as they are.
	virtual void LoadSettings(const DataParsing::DataNode* inNode) = 0;
	virtual void SaveSettings(DataParsing::DataNode* outNode) = 0;

protected:
	// One option, a number, a switch or an enumeration's member. Defined in SettingsValues.h, for the groups' source
	// files.
	template <class T>
	static void LoadSmart(Value<T>& outValue, const char* inName, const DataParsing::DataNode* inNode);
	template <class T>
	static void SaveSmart(const Value<T>& inValue, const char* inName, DataParsing::DataNode* outNode);
	// None, and a logged error, for a text that is no such value.
	template <class T>
	static std::optional<T> ParseValue(const std::string& inText);

	// The same two steps, for whoever visits all options of a group.
	static auto Loader(const DataParsing::DataNode* inNode)
	{
		return [inNode](auto& outValue, const char* inName) { LoadSmart(outValue, inName, inNode); };
	}
	static auto Saver(DataParsing::DataNode* outNode)
	{
		return [outNode](const auto& inValue, const char* inName) { SaveSmart(inValue, inName, outNode); };
	}
};

} // namespace Settings
