#include "game/menus/format/GlobalAssets.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/core/text/NumberText.h"
#include "game/core/text/TextBase.h"
#include "game/defs/match/GlobalStrings.h"

#include <algorithm>

namespace
{

const engine::Registration<GlobalAssets> GLOBAL_ASSETS("GlobalAssets");

struct ItemScale
{
	std::string_view Item;
	float Scale;
};
// Exceptions, checked before the scales by category.
constexpr ItemScale SCALES[] = {{"Kestrel77", 1.8f}, {"Volkov10G", 2.3f}};
constexpr ItemScale PRIMARY_SCALES[] = {{"AK5", 2.2f}, {"Drummond60", 1.9f}, {"Morrow55", 2.0f}};
constexpr float USUAL_SCALE = 2.5f;
constexpr float SCALE_OF_LONG_RIFLES = 1.8f;

template <std::size_t Count>
float FindScale(const ItemScale (&inScales)[Count], const std::string& inItem, float inDefault)
{
	const auto found =
	    std::find_if(std::begin(inScales), std::end(inScales), [&](const ItemScale& e) { return e.Item == inItem; });
	return found != std::end(inScales) ? found->Scale : inDefault;
}

float ScaleOf(const TokenData& inToken)
{
	switch (inToken.Category)
	{
	case Category::Primary:
		return FindScale(PRIMARY_SCALES, inToken.ItemID,
		                 inToken.SubCategory == SubCategory::SniperRifle ? SCALE_OF_LONG_RIFLES : USUAL_SCALE);
	case Category::Armor:
	case Category::Character:
		return 0.7f;
	case Category::Secondary:
		return 4.0f;
	case Category::Ability:
		return 0.8f;
	case Category::Throw:
		return 6.0f;
	case Category::Mask:
		return 4.2f;
	default:
		return USUAL_SCALE;
	}
}

template <class Value>
const Value& ByRarity(Rarity inRarity, const Value& inNormal, const Value& inRare, const Value& inEpic,
                      const Value& inLegendary)
{
	return inRarity == Rarity::Legendary ? inLegendary
	       : inRarity == Rarity::Epic    ? inEpic
	       : inRarity == Rarity::Rare    ? inRare
	                                     : inNormal;
}

GlobalAssets::SpritePtr ByName(const std::vector<std::string>& inNames,
                               const std::vector<GlobalAssets::SpritePtr>& inSprites, const std::string& inName)
{
	const auto place = std::find(inNames.begin(), inNames.end(), inName) - inNames.begin();
	return static_cast<std::size_t>(place) < inSprites.size() ? inSprites[static_cast<std::size_t>(place)] : nullptr;
}

} // namespace

void GlobalAssets::Describe(engine::TypeDescription& outType)
{
	outType.Field("StarEmpty", &GlobalAssets::StarEmpty);
	outType.Field("StarFull", &GlobalAssets::StarFull);
	outType.Field("WealthNormalColor", &GlobalAssets::WealthNormalColor);
	outType.Field("WealthNoMoneyColor", &GlobalAssets::WealthNoMoneyColor);
	outType.Field("CardNormal", &GlobalAssets::CardNormal);
	outType.Field("CardRare", &GlobalAssets::CardRare);
	outType.Field("CardEpic", &GlobalAssets::CardEpic);
	outType.Field("CardLegendary", &GlobalAssets::CardLegendary);
	outType.Field("CardNormalMaze", &GlobalAssets::CardNormalMaze);
	outType.Field("StripeNormal", &GlobalAssets::StripeNormal);
	outType.Field("StripeRare", &GlobalAssets::StripeRare);
	outType.Field("StripeEpic", &GlobalAssets::StripeEpic);
	outType.Field("StripeLegendary", &GlobalAssets::StripeLegendary);
	outType.Field("IconNormal", &GlobalAssets::IconNormal);
	outType.Field("IconRare", &GlobalAssets::IconRare);
	outType.Field("IconEpic", &GlobalAssets::IconEpic);
	outType.Field("IconLegendary", &GlobalAssets::IconLegendary);
	outType.Field("CellSizeBig", &GlobalAssets::CellSizeBig);
	outType.Field("CellSizeSmall", &GlobalAssets::CellSizeSmall);
	outType.Field("SpacingBig", &GlobalAssets::SpacingBig);
	outType.Field("SpacingSmall", &GlobalAssets::SpacingSmall);
	outType.Field("PaddingSmall", &GlobalAssets::PaddingSmall);
	outType.Field("PaddingBig", &GlobalAssets::PaddingBig);
	outType.Field("CellSizeInvBig", &GlobalAssets::CellSizeInvBig);
	outType.Field("CellSizeInvSmall", &GlobalAssets::CellSizeInvSmall);
	outType.Field("SpacingInvBig", &GlobalAssets::SpacingInvBig);
	outType.Field("SpacingInvSmall", &GlobalAssets::SpacingInvSmall);
	outType.Field("HCNames", &GlobalAssets::HCNames);
	outType.Field("HCSprites", &GlobalAssets::HCSprites);
	outType.Field("SCNames", &GlobalAssets::SCNames);
	outType.Field("SCSprites", &GlobalAssets::SCSprites);
}

GlobalAssets* GlobalAssets::Instance()
{
	if (!_instance)
	{
		_instance = engine::FindComponent<GlobalAssets>();
	}
	return _instance.Get();
}

void GlobalAssets::HandleDestroyed()
{
	_instance = nullptr;
}

engine::Color GlobalAssets::GetStarColor(bool inIsFull)
{
	return inIsFull ? engine::Color() : engine::Color{0.0f, 0.0f, 0.0f, 1.0f};
}

GlobalAssets::SpritePtr GlobalAssets::GetIcon(Rarity inRarity) const
{
	return ByRarity(inRarity, IconNormal, IconRare, IconEpic, IconLegendary);
}

GlobalAssets::SpritePtr GlobalAssets::GetCard(Rarity inRarity) const
{
	return ByRarity(inRarity, CardNormal, CardRare, CardEpic, CardLegendary);
}

GlobalAssets::SpritePtr GlobalAssets::GetStripe(Rarity inRarity) const
{
	return ByRarity(inRarity, StripeNormal, StripeRare, StripeEpic, StripeLegendary);
}

std::string GlobalAssets::GetRarityName(Rarity inRarity)
{
	const char* const keys[] = {GlobalStrings::StrCommon, GlobalStrings::StrRare, GlobalStrings::StrEpic,
	                            GlobalStrings::StrLegendary};
	return TextLocalization::TextBase::GetRaw(ByRarity(inRarity, keys[0], keys[1], keys[2], keys[3])).value_or("");
}

GlobalAssets::SpritePtr GlobalAssets::GetSoftCurrencyItem(const std::string& inIdName) const
{
	return ByName(SCNames, SCSprites, inIdName);
}

GlobalAssets::SpritePtr GlobalAssets::GetHardCurrencyItem(const std::string& inIdName) const
{
	return ByName(HCNames, HCSprites, inIdName);
}

bool GlobalAssets::SetPrice(const char* inCurrency, std::int64_t inAmount, engine::Label& outLabel) const
{
	const bool isEnough = PfPlayerData::BalanceOf(inCurrency) >= inAmount;
	outLabel.SetText(FormatNumber(static_cast<double>(inAmount), 0));
	outLabel.SetColor(isEnough ? WealthNormalColor : WealthNoMoneyColor);
	return isEnough;
}

bool GlobalAssets::SetCash(std::int64_t inAmount, engine::Label& outLabel) const
{
	return SetPrice(GlobalStrings::CashCode, inAmount, outLabel);
}

bool GlobalAssets::SetGold(std::int64_t inAmount, engine::Label& outLabel) const
{
	return SetPrice(GlobalStrings::GoldCode, inAmount, outLabel);
}

float GlobalAssets::GetItemScale(const TokenData& inToken)
{
	return FindScale(SCALES, inToken.ItemID, ScaleOf(inToken));
}
