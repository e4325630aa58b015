/*
 * Wraps text in a colour tag after replacing each "<" in it, so the text can't close the tag
 * early.
 */
#include "game/core/text/RichText.h"

#include "game/core/text/TextValues.h"

std::string RichText::Escape(std::string_view inText)
{
	// Tags begin with "<"; this character looks alike.
	std::string text(inText);
	DataParsing::Replace(text, "<", "\u2039");
	return text;
}

std::string RichText::Coloured(std::string_view inHexColour, std::string_view inText)
{
	// The colour is inserted unchanged.
	return "<color=" + std::string(inHexColour) + ">" + Escape(inText) + "</color>";
}
