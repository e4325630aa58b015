#include "game/hud/selection/PlayerCharacterInfoHUD.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/TitleRecords.h"
#include "game/core/text/TextValues.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/hud/selection/BuildStats.h"
#include "game/hud/selection/PreviewInfoHUD.h"
#include "game/hud/status/HUDTexts.h"
#include "game/menus/loadouts/turntable/MenuModels.h"

#include <algorithm>
#include <utility>

using SpriteLoader::ItemType;

namespace
{

const engine::Registration<PlayerCharacterInfoHUD> PLAYER_CHARACTER_INFO_HUD_REGISTRATION("PlayerCharacterInfoHUD");

// The text of an ability begins with its name in large letters. Its description follows after this tag.
constexpr std::string_view DESCRIPTION_MARK = "150%>";

std::string DescriptionIn(const std::string& inText)
{
	const std::size_t start = inText.find(DESCRIPTION_MARK);
	if (start == std::string::npos)
	{
		return {};
	}
	std::string text = inText.substr(start + DESCRIPTION_MARK.size());
	text = text.substr(0, text.find(DESCRIPTION_MARK));
	DataParsing::Replace(text, "<br>", " ");
	return text.substr(std::min(text.find_first_not_of(' '), text.size()));
}

} // namespace

PlayerCharacterInfoHUD::PlayerCharacterInfoHUD()
    : m_PreviewInfoHUD(std::make_shared<PreviewInfoHUD>(true)), m_RequestHolders(8)
{
}

void PlayerCharacterInfoHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_CharacterNameText", &PlayerCharacterInfoHUD::m_CharacterNameText);
	outType.Field("m_CharacterFunctionText", &PlayerCharacterInfoHUD::m_CharacterFunctionText);
	outType.Field("m_ActiveSkillImage", &PlayerCharacterInfoHUD::m_ActiveSkillImage);
	outType.Field("m_ActiveSkillDescText", &PlayerCharacterInfoHUD::m_ActiveSkillDescText);
	outType.Field("m_PassiveSkillImage", &PlayerCharacterInfoHUD::m_PassiveSkillImage);
	outType.Field("m_PassiveSkillText", &PlayerCharacterInfoHUD::m_PassiveSkillText);
	outType.Field("m_HealthText", &PlayerCharacterInfoHUD::m_HealthText);
	outType.Field("m_ArmorText", &PlayerCharacterInfoHUD::m_ArmorText);
	outType.Field("m_RPMText", &PlayerCharacterInfoHUD::m_RPMText);
	outType.Field("m_TotalPowerText", &PlayerCharacterInfoHUD::m_TotalPowerText);
	outType.Field("m_PrimaryImage", &PlayerCharacterInfoHUD::m_PrimaryImage);
	outType.Field("m_MaskImage", &PlayerCharacterInfoHUD::m_MaskImage);
	outType.Field("m_SecondaryImage", &PlayerCharacterInfoHUD::m_SecondaryImage);
	outType.Field("m_ArmorImage", &PlayerCharacterInfoHUD::m_ArmorImage);
	outType.Field("m_ThrowableImage", &PlayerCharacterInfoHUD::m_ThrowableImage);
	outType.Field("m_AbilityImage", &PlayerCharacterInfoHUD::m_AbilityImage);
	outType.Field("m_PrimaryLevel", &PlayerCharacterInfoHUD::m_PrimaryLevel);
	outType.Field("m_SecondaryLevel", &PlayerCharacterInfoHUD::m_SecondaryLevel);
	outType.Field("m_ArmorLevel", &PlayerCharacterInfoHUD::m_ArmorLevel);
	outType.Field("m_ThrowableLevel", &PlayerCharacterInfoHUD::m_ThrowableLevel);
	outType.Field("m_AbilityLevel", &PlayerCharacterInfoHUD::m_AbilityLevel);
	outType.Field("m_CharactersRoot", &PlayerCharacterInfoHUD::m_CharactersRoot);
}

void PlayerCharacterInfoHUD::HandleDestroyed()
{
	BuildStats::Release(m_RequestHolders);
}

int PlayerCharacterInfoHUD::GetDps(const ClassBuild& inBuild)
{
	return BuildStats::GetDps(inBuild);
}

void PlayerCharacterInfoHUD::SetPlayer(const ClassBuild& inBuild)
{
	m_IsEmpty = false;
	const BuildStats::Names names = BuildStats::NamesOf(inBuild);
	m_CharacterNameText->SetText(BuildStats::CharacterName(inBuild));
	m_CharacterNameText->SetColor(BuildStats::SideColor(inBuild));
	const TokenDataPtr token = BuildStats::TokenOf(inBuild);
	if (token != nullptr && token->Token != nullptr)
	{
		BuildStats::SetText(m_CharacterFunctionText,
		                    HUDTexts::Get(GlobalStrings::StrCharacterClass + token->Token->ItemId));
	}
	SetActiveSkillText(inBuild);
	BuildStats::SetText(m_PassiveSkillText, HUDTexts::Get(GlobalStrings::StrSkill + names.PassiveSkill));
	SetStatsTexts(inBuild);
	SetLevelTexts(inBuild);
	StartTask(LoadImages(inBuild));
	if (MenuModels* models = MenuModels::Instance())
	{
		models->SetIsPlayerLoaded(false);
		++m_PreviewInfoHUD->TaskID;
		StartTask(PreviewInfoHUD::LoadCharacter(inBuild, m_CharactersRoot, m_PreviewInfoHUD, true,
		                                        SpriteLoader::SideFilter::Heister, m_PreviewInfoHUD->TaskID));
	}
}

void PlayerCharacterInfoHUD::SetActiveSkillText(const ClassBuild& inBuild)
{
	const std::string text = HUDTexts::Get(GlobalStrings::ItemInfo + BuildStats::NamesOf(inBuild).Ability);
	BuildStats::SetText(m_ActiveSkillDescText, DescriptionIn(text));
}

void PlayerCharacterInfoHUD::SetStatsTexts(const ClassBuild& inBuild)
{
	BuildStats::SetStats(inBuild, m_HealthText, m_ArmorText, m_RPMText);
	BuildStats::SetText(
	    m_TotalPowerText,
	    HUDTexts::Fill("HUD_TOTAL_POWER", std::to_string(PfPlayerData::GetTotalPowerFromBuild(inBuild))));
}

void PlayerCharacterInfoHUD::SetLevelTexts(const ClassBuild& inBuild)
{
	BuildStats::SetLevels(inBuild, m_PrimaryLevel, m_SecondaryLevel, m_ArmorLevel, m_ThrowableLevel, m_AbilityLevel);
}

engine::Task PlayerCharacterInfoHUD::LoadImages(ClassBuild inBuild)
{
	const BuildStats::Names names = BuildStats::NamesOf(inBuild);
	const std::vector<BuildStats::Icon> icons{
	    {m_PrimaryImage, m_RequestHolders[0], ItemType::PrimaryWeapon, names.Primary},
	    {m_MaskImage, m_RequestHolders[1], ItemType::Mask, names.Mask},
	    {m_SecondaryImage, m_RequestHolders[2], ItemType::SecondaryWeapon, names.Secondary},
	    {m_ArmorImage, m_RequestHolders[3], ItemType::Armor, names.Armor},
	    {m_ThrowableImage, m_RequestHolders[4], ItemType::Throwable, names.Throwable},
	    {m_AbilityImage, m_RequestHolders[5], ItemType::Ability, names.Ability},
	    {m_ActiveSkillImage, m_RequestHolders[6], ItemType::Ability, names.Ability}};
	// Otherwise an image of the previous character could finish loading last, and replace the current one.
	for (engine::TaskHandle& loading : std::exchange(m_ImageTasks, {}))
	{
		loading.Stop();
	}
	for (const BuildStats::Icon& icon : icons)
	{
		m_ImageTasks.push_back(StartTask(BuildStats::LoadIcon(icon)));
	}
	m_ImageTasks.push_back(
	    StartTask(SpriteLoader::LoadPassiveSkill(m_PassiveSkillImage, names.PassiveSkill, m_RequestHolders[7])));
	co_return;
}
