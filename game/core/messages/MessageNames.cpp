/*
 * Finds a message by comparing lower-case forms of both names, so "cash" and "CASH" both give
 * Messages::Cash. An unknown name gives nullopt.
 */
#include "game/core/messages/MessageNames.h"

#include "engine/core/EnumNames.h"
#include "game/core/text/TextValues.h"

std::optional<Messages> FindMessage(std::string_view inName)
{
	std::optional<Messages> found;
	const std::string name = DataParsing::ToLower(inName);
	engine::ForEachEnumerator<Messages>([&](Messages inMessage, std::string_view inMember) {
		if (DataParsing::ToLower(inMember) == name)
		{
			found = inMessage;
		}
	});
	return found;
}
