/*
 * Converts between typed settings and data nodes, choosing the conversion at compile time from the
 * option's type. LoadSmart and ParseValue both go through ReadOption, so stored settings and plain
 * text are accepted by the same rules; SaveSmart is the counterpart and writes enumerations by
 * name.
 */
#pragma once

// Reads and writes single options in the settings file. Only for the source files of the groups.

#include "game/core/data/DataNode.h"
#include "game/settings/options/SettingsBase.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"

#include <type_traits>

namespace Settings
{

namespace details
{
template <class T>
bool ReadOption(const DataParsing::DataNode& inNode, T& outValue)
{
	if constexpr (std::is_enum_v<T>)
	{
		// Numbers are accepted as well, and an edited file may contain one that is no member.
		return inNode.ReadAsEnum(outValue) && !engine::EnumName(outValue).empty();
	}
	else if constexpr (std::is_same_v<T, bool>)
	{
		return inNode.ReadAsBool(outValue);
	}
	else if constexpr (std::is_same_v<T, int>)
	{
		return inNode.ReadAsInt(outValue);
	}
	else
	{
		// Another type stops the build here instead of being read as a float.
		static_assert(std::is_same_v<T, float>, "Options are numbers, switches and enumerations");
		return inNode.ReadAsFloat(outValue);
	}
}
} // namespace details

template <class T>
void SettingsBase::LoadSmart(Value<T>& outValue, const char* inName, const DataParsing::DataNode* inNode)
{
	const DataParsing::DataNode* node = inNode != nullptr ? inNode->FindNode(inName) : nullptr;
	// Reading goes into a temporary, so a missing node or an unreadable entry leaves the setting
	// at its present value.
	T value{};
	if (node != nullptr && details::ReadOption(*node, value))
	{
		outValue.SetValue(value);
	}
}

template <class T>
void SettingsBase::SaveSmart(const Value<T>& inValue, const char* inName, DataParsing::DataNode* outNode)
{
	if (outNode == nullptr)
	{
		return;
	}
	if constexpr (std::is_enum_v<T>)
	{
		// The name is stored, not the number, so renumbering an enumeration keeps existing files
		// readable, but renaming a member does not.
		outNode->AddString(inName, std::string(engine::EnumName(inValue.Value())));
	}
	else if constexpr (std::is_same_v<T, bool>)
	{
		outNode->AddBool(inName, inValue.Value());
	}
	else if constexpr (std::is_same_v<T, int>)
	{
		outNode->AddInt(inName, inValue.Value());
	}
	else
	{
		outNode->AddFloat(inName, inValue.Value());
	}
}

template <class T>
std::optional<T> SettingsBase::ParseValue(const std::string& inText)
{
	// The text is wrapped in a node without a name so that ReadOption can parse it like a stored
	// entry.
	DataParsing::DataNode node;
	node.Content = inText;
	T value{};
	if (details::ReadOption(node, value))
	{
		return value;
	}
	engine::Log::Error("Error while parsing " + inText + " as " + std::string(engine::EnumTypeName<T>()));
	return std::nullopt;
}

} // namespace Settings
