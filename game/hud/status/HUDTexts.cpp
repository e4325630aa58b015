#include "game/hud/status/HUDTexts.h"

#include "game/core/text/RichText.h"
#include "game/core/text/TextBase.h"
#include "game/core/text/TextValues.h"
#include "game/defs/match/ColorDefs.h"
#include "game/defs/match/MultiplayerDefs.h"

std::string HUDTexts::Get(const std::string& inKey)
{
	return TextLocalization::TextBase::GetRaw(inKey).value_or(inKey);
}

std::string HUDTexts::Fill(const std::string& inKey, std::string_view inValue)
{
	std::string text = Get(inKey);
	DataParsing::Replace(text, "{0}", inValue);
	return text;
}

std::string HUDTexts::Name(std::string_view inName, MultiplayerDefs::Side inSide)
{
	const bool isPolice = inSide == MultiplayerDefs::Side::SideBlue;
	return RichText::Coloured(isPolice ? ColorDefs::CopBlueLightHex : ColorDefs::HeisterRedLightHex, inName);
}
