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

// A group of options in the settings file. The options are static observable values of the derived class, so that all
// code can read and follow them; an instance only loads and saves.
class SettingsBase
{
public:
	template <class T>
	using Value = SmartData::Observed::SmartValueStruct<T>;

	virtual ~SettingsBase() = default;

	// Without a node, and for options that are missing or invalid, the values stay unchanged.
	virtual void LoadSettings(const DataParsing::DataNode* inNode) = 0;
	virtual void SaveSettings(DataParsing::DataNode* outNode) = 0;

protected:
	// Load and save one option: a number, bool or enumeration. Defined in SettingsValues.h, for the source files of the
	// groups.
	template <class T>
	static void LoadSmart(Value<T>& outValue, const char* inName, const DataParsing::DataNode* inNode);
	template <class T>
	static void SaveSmart(const Value<T>& inValue, const char* inName, DataParsing::DataNode* outNode);
	// Logs an error and returns nullopt if the text is invalid.
	template <class T>
	static std::optional<T> ParseValue(const std::string& inText);

	// Return LoadSmart and SaveSmart as visitors, for all options of a group.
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
