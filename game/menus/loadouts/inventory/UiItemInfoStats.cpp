#include "game/menus/loadouts/inventory/UiItemInfoStats.h"

#include "engine/core/Fields.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiRect.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/text/NumberText.h"
#include "game/core/text/TextValues.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/LevelGains.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/loadouts/builds/UiLoadoutWidgets.h"
#include "game/menus/widgets/UiTools.h"

#include <algorithm>
#include <cmath>

using NewMenus::Utils::GetText;
using Subject = UiItemInfoStats::Subject;

namespace
{

const engine::Registration<UiInfoStatsItem> INFO_STATS_ITEM("UiInfoStatsItem");
const engine::Registration<UiItemInfoStats> ITEM_INFO_STATS("UiItemInfoStats");

constexpr int DECIMALS = 3;

constexpr int LEVEL_WITHOUT_RARITY = 20;
constexpr int ENDLESS_SECONDS = 600;

int LevelOf(const Subject& inItem)
{
	return inItem.Owned != nullptr ? inItem.Owned->Level : 1;
}

int ArmorLevelOf(const Subject& inItem)
{
	return inItem.Token->Rarity == Rarity::None ? LEVEL_WITHOUT_RARITY : LevelOf(inItem);
}

std::string Text(int inValue)
{
	return std::to_string(inValue);
}

std::string Text(float inValue, int inDecimals)
{
	return FormatNumber(static_cast<double>(inValue), inDecimals);
}

bool IsFlash(const Subject& inItem)
{
	return inItem.Token->ItemID == "FlashGrenade";
}

// Returns a record of zeros if the table doesn't have the item.
template <class Record>
Record RecordOf(const OrderedMap<Record>& inTable, const Subject& inItem)
{
	const Record* found = inItem.Token != nullptr ? inTable.Find(inItem.Token->ItemID) : nullptr;
	return found != nullptr ? *found : Record();
}

// Stats of a weapon at its level.
struct WeaponNumbers
{
	explicit WeaponNumbers(const Subject& inItem)
	    : Data(RecordOf(PfGameData::WeaponCustomData, inItem)),
	      Damage(Data.DamageLvlFull(LevelOf(inItem), inItem.Token->Rarity)),
	      Dps(LevelStats::GetDps(Damage, Data.RPM, Data.Magazine, Data.Pellets))
	{
	}

	WeaponCustomData Data;
	float Damage;
	float Dps;
};

} // namespace

// --- A cell ---

void UiInfoStatsItem::Describe(engine::TypeDescription& outType)
{
	outType.Field("Number", &UiInfoStatsItem::Number);
	outType.Field("Bg", &UiInfoStatsItem::Bg);
}

void UiInfoStatsItem::Set(const std::string& inText, int inIndex, bool inIsGreen)
{
	constexpr engine::Color GREEN{0.0f, 1.0f, 0.0f, 1.0f};
	Set(inText, inIndex, inIsGreen ? GREEN : engine::Color());
}

void UiInfoStatsItem::Set(const std::string& inText, int inIndex, const engine::Color& inColor)
{
	Number->SetText(inText);
	Number->SetColor(inColor);
	Bg->SetActive(inIndex % 2 == 1);
}

// --- The panel ---

void UiItemInfoStats::Describe(engine::TypeDescription& outType)
{
	outType.Field("Title", &UiItemInfoStats::Title);
	outType.Field("StatsItemTemplate", &UiItemInfoStats::StatsItemTemplate);
	outType.Field("StatsNumberTemplate", &UiItemInfoStats::StatsNumberTemplate);
	outType.Field("GridStats", &UiItemInfoStats::GridStats);
	outType.Field("GridUpgrade", &UiItemInfoStats::GridUpgrade);
	outType.Field("GridDelta", &UiItemInfoStats::GridDelta);
	outType.Field("BarUpgrade", &UiItemInfoStats::BarUpgrade);
	outType.Field("BarFav", &UiItemInfoStats::BarFav);
	outType.Field("BarDelta", &UiItemInfoStats::BarDelta);
	outType.Field("m_ComparedWith", &UiItemInfoStats::m_ComparedWith);
}

void UiItemInfoStats::ClearGrid()
{
	for (const engine::Ref<engine::SceneObject>& grid : {GridStats, GridUpgrade, GridDelta})
	{
		if (grid)
		{
			Ui::Common::UiTools::EmptyList(*grid);
		}
	}
	m_Rows = 0;
}

void UiItemInfoStats::LoadItemInfoStats(const Subject& inItem, const Subject& inOther)
{
	ClearGrid();
	Holder().SetActive(true);
	for (const auto& [bar, isShown] :
	     {std::pair(BarUpgrade, false), {BarFav, false}, {BarDelta, inOther.Token != nullptr}})
	{
		if (bar)
		{
			bar->SetActive(isShown);
		}
	}
	for (const engine::Ref<engine::SceneObject>& grid : {GridUpgrade, GridDelta})
	{
		if (grid)
		{
			grid->Parent()->SetActive(false);
		}
	}
	switch (inItem.Token->Category)
	{
	case Category::Primary:
	case Category::Secondary:
		Title->SetText(GetText(GlobalStrings::WeaponStats));
		SetWeaponStats(inItem, inItem.Token->Category == Category::Secondary, inOther);
		break;
	case Category::Throw:
		Title->SetText(GetText(GlobalStrings::WeaponStats));
		SetThrowStats(inItem, inOther);
		break;
	case Category::Armor:
		Title->SetText(GetText(GlobalStrings::ArmorStats));
		SetArmorStats(inItem, inOther);
		break;
	case Category::Ability:
		Title->SetText(GetText(GlobalStrings::StrAbilityStats));
		SetAbilityStats(inItem);
		break;
	case Category::Character:
		Title->SetText(GetText(GlobalStrings::CharacterStats));
		SetCharacterStats(inItem);
		break;
	default:
		Holder().SetActive(false);
		break;
	}
	AlignColumns();
}

void UiItemInfoStats::AlignColumns()
{
	constexpr float GAP = 4.0f;
	float taken = GAP;
	for (const engine::Ref<engine::SceneObject>& grid : {GridDelta, GridUpgrade})
	{
		if (grid && grid->Parent()->IsActiveSelf())
		{
			engine::UiRect& column = engine::UiRect::Get(*grid->Parent());
			column.SetAnchoredPosition({-taken, column.AnchoredPosition().Y});
			taken += column.Size().X + GAP;
		}
	}
	for (engine::SceneObject* row : GridStats->Children())
	{
		row->GetComponent<UiLoadoutStatsItem>()->ReserveRight(taken);
	}
}

bool UiItemInfoStats::BeginUpgrade(const Subject& inItem)
{
	const Rarity rarity = inItem.Token->Rarity;
	if (!GridUpgrade || rarity == Rarity::None || inItem.Owned == nullptr ||
	    !PfGameData::CostOfLevel(PfGameData::CardsCost, inItem.Owned->Level + 1, rarity))
	{
		return false;
	}
	GridUpgrade->Parent()->SetActive(true);
	return true;
}

bool UiItemInfoStats::BeginDelta(const Subject& inOther)
{
	if (inOther.Token == nullptr || !GridDelta)
	{
		return false;
	}
	GridDelta->Parent()->SetActive(true);
	m_ComparedWith->SetText(GetText("Stats_ComparedWith", NewMenus::Utils::StrItemName(inOther.Token->ItemID)));
	return true;
}

int UiItemInfoStats::AddItemWithTitle(const std::string& inTitle, const std::string& inNumber)
{
	auto* row = StatsItemTemplate.Instantiate(GridStats.Get())->GetComponent<UiLoadoutStatsItem>();
	row->Set(inTitle, inNumber, m_Rows, true);
	return m_Rows++;
}

int UiItemInfoStats::AddItem(const std::string& inTitleKey, const std::string& inNumber)
{
	return AddItemWithTitle(GetText(inTitleKey), inNumber);
}

void UiItemInfoStats::AddText(const std::string& inText, int inIndex)
{
	StatsNumberTemplate.Instantiate(GridUpgrade.Get())
	    ->GetComponent<UiInfoStatsItem>()
	    ->Set(GlobalStrings::Plus + inText, inIndex, true);
}

void UiItemInfoStats::AddDeltaText(int inSign, const std::string& inAmount, int inIndex, Better inBetter)
{
	auto* cell = StatsNumberTemplate.Instantiate(GridDelta.Get())->GetComponent<UiInfoStatsItem>();
	cell->Set(inSign == 0 ? std::string() : (inSign > 0 ? GlobalStrings::Plus : GlobalStrings::Minus) + inAmount,
	          inIndex,
	          inSign == 0                                  ? GlobalStrings::WhiteFull
	          : (inSign > 0) == (inBetter == Better::More) ? GlobalStrings::StatsDeltaPositive
	                                                       : GlobalStrings::StatsDeltaNegative);
}

void UiItemInfoStats::AddDelta(float inValue, int inIndex, Better inBetter)
{
	constexpr float MIN_WITH_ONE_DECIMAL = 0.05f;
	const float amount = std::abs(inValue);
	const std::string text = amount < MIN_WITH_ONE_DECIMAL ? FormatShortNumber(amount, DECIMALS) : Text(amount, 1);
	AddDeltaText(text == "0" ? 0 : inValue > 0.0f ? 1 : -1, text, inIndex, inBetter);
}

void UiItemInfoStats::AddDelta(int inValue, int inIndex)
{
	AddDeltaText(inValue > 0 ? 1 : inValue < 0 ? -1 : 0, Text(std::abs(inValue)), inIndex, Better::More);
}

void UiItemInfoStats::SetWeaponStats(const Subject& inItem, bool inIsSecondary, const Subject& inOther)
{
	const WeaponNumbers item(inItem);
	const WeaponCustomData& data = item.Data;
	const int pellets = std::max(data.Pellets, 1);
	const int dps = AddItem(GlobalStrings::StrDps, Text(item.Dps, 1));
	const int damage = AddItem(GlobalStrings::StrBulletDmg, Text(item.Damage, 1));
	const int magazine = AddItem(GlobalStrings::Magazine, Text(data.Magazine));
	const int ammunition = inIsSecondary ? -1 : AddItem(GlobalStrings::TotalAmmo, Text(data.MaxAmmo));
	const int reload = AddItem(GlobalStrings::Reload, FormatShortNumber(data.ReloadTime, DECIMALS));
	const int spread = AddItem(GlobalStrings::StrSpread, FormatShortNumber(data.Spread, DECIMALS));
	const int pelletRow = pellets > 1 ? AddItem(GlobalStrings::StrPellets, Text(pellets)) : -1;
	const int range = AddItem(GlobalStrings::StrFallofMax, Text(data.FalloffMax));
	const int head = AddItem(GlobalStrings::StrHeadshotMult, FormatShortNumber(data.HeadshotMult, DECIMALS));

	if (BeginUpgrade(inItem))
	{
		const int level = inItem.Owned->Level;
		const Rarity rarity = inItem.Token->Rarity;
		const float more = NewMenus::Utils::WeaponDamgDiff(data, level, rarity);
		AddText(Text(NewMenus::Utils::WeaponDpsDiff(data, level, rarity) * static_cast<float>(pellets), 1), dps);
		if (more > 0.0f)
		{
			AddText(Text(more, 1), damage);
		}
	}
	if (!BeginDelta(inOther))
	{
		return;
	}
	const WeaponNumbers other(inOther);
	AddDelta(item.Dps - other.Dps, dps);
	AddDelta(item.Damage - other.Damage, damage);
	AddDelta(data.Magazine - other.Data.Magazine, magazine);
	if (ammunition >= 0)
	{
		AddDelta(data.MaxAmmo - other.Data.MaxAmmo, ammunition);
	}
	AddDelta(data.ReloadTime - other.Data.ReloadTime, reload, Better::Less);
	AddDelta(data.Spread - other.Data.Spread, spread, Better::Less);
	if (pelletRow >= 0)
	{
		AddDelta(data.Pellets - other.Data.Pellets, pelletRow);
	}
	AddDelta(data.FalloffMax - other.Data.FalloffMax, range);
	AddDelta(data.HeadshotMult - other.Data.HeadshotMult, head);
}

void UiItemInfoStats::SetThrowStats(const Subject& inItem, const Subject& inOther)
{
	const WeaponCustomData data = RecordOf(PfGameData::WeaponCustomData, inItem);
	const Rarity rarity = inItem.Token->Rarity;
	const float damage = data.DamageLvl(LevelOf(inItem), rarity);
	const int row = IsFlash(inItem)
	                    ? AddItem(GlobalStrings::StrDuration,
	                              Text(LevelStats::GetFlashGrenadeDuration(LevelOf(inItem), data.DamageMax, rarity), 2))
	                    : AddItem(GlobalStrings::Damage, Text(static_cast<int>(damage)));
	if (BeginUpgrade(inItem))
	{
		const float more = NewMenus::Utils::WeaponDamgDiff(data, inItem.Owned->Level, rarity);
		if (more > 0.0f)
		{
			AddText(Text(more, IsFlash(inItem) ? 2 : 0), row);
		}
	}
	const bool isAlike = inOther.Token != nullptr && !IsFlash(inItem) && !IsFlash(inOther);
	if (isAlike && BeginDelta(inOther))
	{
		const WeaponCustomData other = RecordOf(PfGameData::WeaponCustomData, inOther);
		AddDelta(damage - other.DamageLvl(LevelOf(inOther), inOther.Token->Rarity), row);
	}
}

void UiItemInfoStats::SetArmorStats(const Subject& inItem, const Subject& inOther)
{
	constexpr float PER_CENT = 100.0f;
	const ArmorCustomData data = RecordOf(PfGameData::ArmorCustomData, inItem);
	const float armour = data.ArmourLvl(ArmorLevelOf(inItem), inItem.Token->Rarity);
	const int armourRow = AddItem(GlobalStrings::MaxArmor, Text(armour, 1));
	const int speedRow = AddItem(GlobalStrings::Speed, Text(static_cast<int>(std::lround(data.Speed * PER_CENT))));
	if (BeginUpgrade(inItem))
	{
		AddText(Text(NewMenus::Utils::ArmorDiff(data, inItem.Owned->Level, inItem.Token->Rarity), 1), armourRow);
	}
	if (BeginDelta(inOther))
	{
		const ArmorCustomData other = RecordOf(PfGameData::ArmorCustomData, inOther);
		AddDelta(armour - other.ArmourLvl(ArmorLevelOf(inOther), inOther.Token->Rarity), armourRow);
		AddDelta((data.Speed - other.Speed) * PER_CENT, speedRow);
	}
}

void UiItemInfoStats::SetAbilityStats(const Subject& inItem)
{
	const AbilityCustomData data = RecordOf(PfGameData::AbilityCustomData, inItem);
	const std::string& ability = inItem.Token->ItemID;
	const int level = LevelOf(inItem);
	const Rarity rarity = inItem.Token->Rarity;
	const bool isArmour = ability == "Bulldozer";
	const int decimals = isArmour || ability == "HealSelf" ? 1 : 0;
	const bool hasAmount = data.Amount >= 1 && ability != "TripMine";
	const bool isJammer = ability == "Jammer";
	int amountRow = -1;
	int damageRow = -1;
	int durationRow = -1;
	if (hasAmount)
	{
		amountRow = AddItem(isArmour ? GlobalStrings::StrExtraArmor : GlobalStrings::StrAmount,
		                    Text(data.AmountLvl(level, rarity), decimals));
	}
	if (data.Damage >= 1)
	{
		damageRow = AddItem(GlobalStrings::Damage, Text(data.DamageLvl(level, rarity), 1));
	}
	if (isJammer && data.Duration > 0)
	{
		durationRow = AddItem(GlobalStrings::StrDuration, Text(data.DurationLvl(level, rarity), 1));
	}
	else if (!isJammer && data.Duration >= 1 && data.Duration < ENDLESS_SECONDS)
	{
		AddItem(GlobalStrings::StrDuration, Text(data.Duration));
	}
	if (data.Cooldown > 0)
	{
		AddItem(GlobalStrings::StrCooldown, Text(data.Cooldown));
	}
	if (data.Range > 0)
	{
		AddItem(GlobalStrings::StrRange, Text(data.Range));
	}

	const bool hasUpgrade = data.Amount > 0 || data.Damage > 0 || isJammer;
	if (!hasUpgrade || !BeginUpgrade(inItem))
	{
		return;
	}
	if (amountRow >= 0)
	{
		AddText(Text(NewMenus::Utils::AbilityAmountDiff(data, level, rarity), decimals), amountRow);
	}
	if (damageRow >= 0)
	{
		AddText(Text(NewMenus::Utils::AbilityDamageDiff(data, level, rarity), 1), damageRow);
	}
	if (durationRow >= 0)
	{
		AddText(Text(NewMenus::Utils::AbilityDurationDiff(data, level, rarity), 1), durationRow);
	}
}

void UiItemInfoStats::SetCharacterStats(const Subject& inItem)
{
	constexpr int MAX_LEVELS = 20;
	const PreferredChar data = RecordOf(PfGameData::PreferedCharConfigs, inItem);
	const int level = LevelOf(inItem);
	const Rarity rarity = inItem.Token->Rarity;
	const int health = AddItem(GlobalStrings::StrHealth, Text(static_cast<int>(BaseCharData::HpLvl(level, rarity))));
	const int skill = AddItemWithTitle(
	    GetText(GlobalStrings::StrSkill + data.PreferredAbility),
	    NewMenus::Utils::AddPgt(Text(static_cast<int>(std::floor(data.PrefAbilityValueLvl(level, rarity))))));
	if (BeginUpgrade(inItem))
	{
		AddText(Text(NewMenus::Utils::HealthDiff(PfGameData::BaseCharData, level, rarity)), health);
		// Rounded down to whole percents, so only some levels add one.
		if (const int gain = NewMenus::Utils::AbilityDiff(data.PreferredAbilityValue / MAX_LEVELS, level); gain > 0)
		{
			AddText(NewMenus::Utils::AddPgt(Text(gain)), skill);
		}
	}
}
