#include "game/hud/selection/PlayerCharacterHUD.h"

#include "engine/core/Fields.h"
#include "engine/render/Material.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/TitleRecords.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/hud/selection/BuildStats.h"
#include "game/hud/selection/SelectionRound.h"
#include "game/hud/status/HUDTexts.h"

namespace
{

const engine::Registration<PlayerCharacterHUD> PLAYER_CHARACTER_HUD_REGISTRATION("PlayerCharacterHUD");

constexpr engine::Color OWNED{1.0f, 1.0f, 1.0f, 1.0f};
constexpr engine::Color NOT_OWNED{0.62f, 0.62f, 0.62f, 1.0f};
constexpr engine::Color LOCKED_MARK{1.0f, 0.42f, 0.4f, 1.0f};

// Characters that are missing in the backend's data are available to all players.
bool IsOwned(const ClassBuild& inBuild)
{
	const TokenDataPtr token = BuildStats::TokenOf(inBuild);
	return token == nullptr || token->Token == nullptr || PfPlayerData::TokensInventory.Contains(token->Token->ItemId);
}

} // namespace

void PlayerCharacterHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_CharacterImage", &PlayerCharacterHUD::m_CharacterImage);
	outType.Field("m_FrameImage", &PlayerCharacterHUD::m_FrameImage);
	outType.Field("m_CharacterNameText", &PlayerCharacterHUD::m_CharacterNameText);
	outType.Field("m_PowerText", &PlayerCharacterHUD::m_PowerText);
	outType.Field("m_Button", &PlayerCharacterHUD::m_Button);
	outType.Field("m_InvertMaterial", &PlayerCharacterHUD::m_InvertMaterial);
}

void PlayerCharacterHUD::SetPlayer(const ClassBuild& inBuild)
{
	m_IsEmpty = false;
	m_CharacterNameText->SetText(BuildStats::CharacterName(inBuild));
	if (!IsOwned(inBuild))
	{
		m_CharacterNameText->SetColor(NOT_OWNED);
		m_PowerText->SetColor(LOCKED_MARK);
		m_PowerText->SetText(SelectionRound::Upper(GlobalStrings::StrLocked));
		m_CharacterImage->SetMaterial(m_InvertMaterial);
		m_IsLocked = true;
	}
	else
	{
		m_CharacterNameText->SetColor(OWNED);
		m_PowerText->SetColor(OWNED);
		m_PowerText->SetText(
		    HUDTexts::Fill("HUD_POWER", std::to_string(PfPlayerData::GetTotalPowerFromBuild(inBuild))));
	}
	StartTask(LoadImages(inBuild));
}

engine::Task PlayerCharacterHUD::LoadImages(ClassBuild inBuild)
{
	return BuildStats::LoadIcon({m_CharacterImage, m_RequestHolder, SpriteLoader::ItemType::Character,
	                             "loadouts_" + BuildStats::NamesOf(inBuild).Character});
}
