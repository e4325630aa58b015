/*
 * Builds coloured text from plain text, whose "<" is replaced first so that it can't begin a mark.
 */
#include "game/core/text/MarkedUpText.h"

#include "game/core/text/TextValues.h"

std::string MarkedUpText::Neutralised(std::string_view inText)
{
	// A mark begins with "<"; this one looks alike.
	std::string text(inText);
	DataParsing::Replace(text, "<", "\u2039");
	return text;
}

std::string MarkedUpText::Coloured(std::string_view inHexColour, std::string_view inText)
{
	// The colour is inserted unchanged.
	return "<color=" + std::string(inHexColour) + ">" + Neutralised(inText) + "</color>";
}
