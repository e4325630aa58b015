#include "game/hud/selection/BuildStats.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Unicode.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/backend/title/PassiveBonus.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/text/NumberText.h"
#include "game/core/text/RichText.h"
#include "game/defs/abilities/AbilityDefs.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/defs/characters/PlayerDefs.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/match/ColorDefs.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItemDescription.h"
#include "game/hud/status/HUDTexts.h"

namespace
{

template <class Id>
std::string IdName(Id inId)
{
	return std::string(engine::EnumName(inId));
}

} // namespace

BuildStats::Names BuildStats::NamesOf(const ClassBuild& inBuild)
{
	const auto passive = AbilityDefs::GetPassiveAbilityInfo(inBuild.PlayerCharacter);
	return {IdName(inBuild.PlayerCharacter), IdName(inBuild.MaskID),
	        IdName(inBuild.ThrowableID),     IdName(inBuild.ArmorID),
	        IdName(inBuild.PrimaryID),       IdName(inBuild.SecondaryID),
	        IdName(inBuild.AbilityType),     IdName(passive != nullptr ? passive->m_Type : PassiveAbilityType::None)};
}

std::shared_ptr<const TokenData> BuildStats::TokenOf(const ClassBuild& inBuild)
{
	return PfGameData::TokensData.IsEmpty() ? nullptr : PfGameData::GetTokensData(IdName(inBuild.PlayerCharacter));
}

bool BuildStats::IsPolice(const ClassBuild& inBuild)
{
	return MultiplayerDefs::GetSideFromCharacter(inBuild.PlayerCharacter) == MultiplayerDefs::Side::SideBlue;
}

const engine::Color& BuildStats::SideColor(const ClassBuild& inBuild)
{
	return IsPolice(inBuild) ? ColorDefs::CopBlue : ColorDefs::HeisterRed;
}

std::string BuildStats::CharacterName(const ClassBuild& inBuild)
{
	return engine::ToUpper(PlayerDefs::GetName(inBuild.PlayerCharacter));
}

std::string BuildStats::CharacterCaption(const ClassBuild& inBuild)
{
	return engine::ToUpper(
	    HUDTexts::Fill("Character_Selection_Character", PlayerDefs::GetName(inBuild.PlayerCharacter)));
}

float BuildStats::GetHealth(const ClassBuild& inBuild)
{
	return LevelStats::GetHp(inBuild.CharacterLevel(), PfGameData::GetRarity(IdName(inBuild.PlayerCharacter)));
}

float BuildStats::GetArmor(const ClassBuild& inBuild)
{
	return WornArmour(inBuild.PlayerCharacter, inBuild.CharacterLevel(), inBuild.ArmorID, inBuild.ArmorLevel());
}

int BuildStats::GetDps(const ClassBuild& inBuild)
{
	const auto weapon = ItemFactory::Weapons::GetWeaponDescription(inBuild.PrimaryID);
	const float damage = LevelStats::GetWeaponDmgFull(inBuild.PrimaryLevel(), static_cast<int>(weapon->m_DamageMax),
	                                                  PfGameData::GetRarity(IdName(inBuild.PrimaryID)));
	return static_cast<int>(LevelStats::GetDps(damage, weapon->m_RPM, weapon->m_MagazineCapacity, weapon->m_Pellets));
}

void BuildStats::SetText(const engine::Ref<engine::Label>& outLabel, std::string inText)
{
	if (outLabel)
	{
		outLabel->SetText(std::move(inText));
	}
}

void BuildStats::SetName(const engine::Ref<engine::Label>& outLabel, const std::string& inName,
                         const ClassBuild& inBuild)
{
	SetText(outLabel, RichText::Escape(inName));
	if (outLabel)
	{
		outLabel->SetColor(SideColor(inBuild));
	}
}

void BuildStats::SetStats(const ClassBuild& inBuild, const engine::Ref<engine::Label>& outHealth,
                          const engine::Ref<engine::Label>& outArmor, const engine::Ref<engine::Label>& outDps)
{
	SetText(outHealth, FormatShortNumber(static_cast<double>(GetHealth(inBuild)), 1));
	SetText(outArmor, FormatShortNumber(static_cast<double>(GetArmor(inBuild)), 1));
	SetText(outDps, std::to_string(GetDps(inBuild)));
}

void BuildStats::SetLevels(const ClassBuild& inBuild, const engine::Ref<engine::Label>& outPrimary,
                           const engine::Ref<engine::Label>& outSecondary, const engine::Ref<engine::Label>& outArmor,
                           const engine::Ref<engine::Label>& outThrowable, const engine::Ref<engine::Label>& outAbility)
{
	SetText(outPrimary, std::to_string(inBuild.PrimaryLevel()));
	SetText(outSecondary, std::to_string(inBuild.SecondaryLevel()));
	SetText(outArmor, std::to_string(inBuild.ArmorLevel()));
	SetText(outThrowable, std::to_string(inBuild.ThrowableLevel()));
	SetText(outAbility, std::to_string(inBuild.AbilityLevel()));
}

engine::Task BuildStats::LoadIcon(Icon inIcon)
{
	return SpriteLoader::LoadItem(inIcon.Image, inIcon.Type, inIcon.Item, inIcon.Holder,
	                              AssetBundlePriority::SceneLightmap);
}

engine::Task BuildStats::LoadIcons(std::vector<Icon> inIcons)
{
	for (const Icon& icon : inIcons)
	{
		co_await LoadIcon(icon);
	}
}

void BuildStats::Release(std::vector<SpriteLoader::RequestHolder>& outHolders)
{
	for (SpriteLoader::RequestHolder& holder : outHolders)
	{
		holder.CleanUpAndAssign(nullptr);
	}
}
