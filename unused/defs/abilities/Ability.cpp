/*
 * Creates abilities from data nodes, keeps their unlocked, equipped and upgrade state, and
 * supplies their display texts. Each entry of m_Values joins an effect type, a current level and
 * one figure per level. The getters reach entries through FindValue, so a bad index gives a
 * neutral result instead of a failure. SetUpgradeLevel clamps the level, refreshes m_FullyUpgraded
 * and calls OnAbilityChanged. Saved state holds only the unlocked flag and the levels, so an
 * ability must be created from its data before DeserializeState can restore it.
 */
#include "unused/defs/abilities/Ability.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "game/core/data/DataNode.h"
#include "game/core/text/NumberText.h"
#include "game/core/text/TextBase.h"
#include "game/core/text/TextValues.h"
#include "unused/defs/abilities/AbilityManager.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <stdexcept>

using DataParsing::DataNode;
using TextLocalization::TextBase;

namespace
{

std::string NameOf(AbilityType inType)
{
	return std::string(engine::EnumName(inType));
}

std::string NameOf(AbilityEffectType inType)
{
	return std::string(engine::EnumName(inType));
}

std::string OneDecimal(float inValue, const char* inUnit)
{
	// The largest float takes 42 characters here with its sign, which leaves room for a short
	// unit.
	char text[64];
	std::snprintf(text, sizeof(text), "%.1f %s", static_cast<double>(inValue), inUnit);
	return text;
}

} // namespace

std::unique_ptr<Ability> Ability::CreateAbility(::AbilityType inType)
{
	engine::Log::Warning("Possibly unhandled ability of type " + NameOf(inType));
	auto ability = std::make_unique<Ability>();
	ability->m_AbilityType = inType;
	return ability;
}

std::unique_ptr<Ability> Ability::CreateAbility(const DataNode& inNode, const Abilities::AbilityManager* inOwner)
{
	const ::AbilityType type = inNode.FindEnumValue("ID", ::AbilityType::Unknown);
	// A type without a name is refused as well, because the name forms the text keys and
	// identifies the saved state.
	if (type == ::AbilityType::Unknown || NameOf(type).empty())
	{
		engine::Log::Error("Can't parse ability type " + inNode.FindValue("ID").value_or(""));
		return nullptr;
	}
	const ::AbilityClass abilityClass = inNode.FindEnumValue("Type", ::AbilityClass::Unknown);
	if (abilityClass == ::AbilityClass::Unknown || engine::EnumName(abilityClass).empty())
	{
		engine::Log::Error("Can't parse ability class " + inNode.FindValue("Type").value_or(""));
		return nullptr;
	}
	const PlayerDefs::PlayerCharacter character =
	    inNode.FindEnumValue("Character", PlayerDefs::PlayerCharacter::Unknown);
	// Only a warning: the ability is still created, with its character unknown.
	if (abilityClass == ::AbilityClass::Class && character == PlayerDefs::PlayerCharacter::Unknown)
	{
		engine::Log::Warning("Ability " + NameOf(type) + " is class, but has no set character!");
	}

	std::unique_ptr<Ability> ability = CreateAbility(type);
	ability->m_AbilityClass = abilityClass;
	ability->m_AbilityCharacter = character;
	ability->m_AbilityOwner = inOwner;
	ability->m_LockedForOtherCharacters = inNode.FindBoolValue("CharLocked");
	ability->ReadFigures(inNode);
	// Runs last, when the common figures have already been read.
	ability->LoadCustomData(inNode);
	return ability;
}

void Ability::ReadFigures(const DataNode& inNode)
{
	m_BaseUnlockLevel = inNode.FindIntValue("UnlockLevel");
	PowerCost = inNode.FindFloatValue("Powercost");
	Cooldown = inNode.FindFloatValue("Cooldown");
	Duration = inNode.FindFloatValue("Duration");
	Damage = inNode.FindFloatValue("Damage");
	Range = inNode.FindFloatValue("Range");
	Amount = inNode.FindFloatValue("Amount");
	m_Target = inNode.FindValue("Target").value_or("");
	m_NewLineInList = inNode.FindBoolValue("NewLine");
	// Names and values are separate lists matched by index: index 1 means the second entry in
	// both.
	if (const DataNode* names = inNode.FindNode("UpgradeNames"))
	{
		for (const DataNode& name : *names)
		{
			// A missing name is stored as an empty one, so that the names after it keep their
			// index.
			m_UpgradeName.push_back(name.Content.value_or(""));
		}
	}
	if (const DataNode* values = inNode.FindNode("Upgrades"))
	{
		for (const DataNode& value : *values)
		{
			AddAbilityValue(value);
		}
	}
}

void Ability::AddAbilityValue(const DataNode& inNode)
{
	// The effect type is the name of the entry's first child, and that child's own children are
	// the figures, one per level from 0 up.
	const DataNode* figures = inNode.Nodes.empty() ? nullptr : &inNode.Nodes.front();
	const std::string name = figures != nullptr ? figures->Name.value_or("") : "";
	const std::optional<AbilityEffectType> type = engine::EnumFromName<AbilityEffectType>(name);
	// Refusing an entry without figures lets GetValue index the list without a further check.
	if (!type || figures->Nodes.empty())
	{
		engine::Log::Error("Can't parse " + name + " as ability value!");
		return;
	}
	UpgradeValue value{*type, 0, {}};
	for (const DataNode& figure : *figures)
	{
		float number = 0.0f;
		if (!DataParsing::ParseFloat(figure.Content.value_or(""), number))
		{
			figure.FlushToLog();
			engine::Log::Error("Can't parse float value " + figure.Content.value_or("") + " in ability " + name);
			// An unreadable figure becomes 0 rather than being dropped, which would move the later
			// figures down a level.
			number = 0.0f;
		}
		value.Figures.push_back(number);
	}
	m_Values.push_back(std::move(value));
}

bool Ability::IsVisibleForCharacter(PlayerDefs::PlayerCharacter inCharacter) const
{
	switch (m_AbilityClass)
	{
	case ::AbilityClass::Special:
	case ::AbilityClass::General:
	case ::AbilityClass::Weapon:
		return true;
	case ::AbilityClass::Class:
		if (inCharacter == PlayerDefs::PlayerCharacter::Unknown)
		{
			engine::Log::Warning("Unknown character!!!! Setting to visible");
			return true;
		}
		// The character matters only for a locked class ability; an unlocked one is shown to
		// everybody.
		return !m_LockedForOtherCharacters || inCharacter == m_AbilityCharacter;
	case ::AbilityClass::Unknown:
		break;
	}
	throw std::out_of_range("Ability " + NameOf(m_AbilityType) + " has no class");
}

std::string Ability::LocalizedName() const
{
	return TextBase::Get("AbilityName_" + NameOf(m_AbilityType));
}

std::string Ability::LocalizedDescription() const
{
	return TextBase::Get("AbilityDescription_" + NameOf(m_AbilityType));
}

// The rows come in a fixed order: target, duration, power cost, cooldown.
std::array<Ability::LocalizedRow, 4> Ability::LocalizedData() const
{
	return {{{TextBase::Get("AbilityTargetLabel"), LocalizedTarget()},
	         {TextBase::Get("AbilityDurationLabel"), LocalizedDuration()},
	         {TextBase::Get("AbilityPowerLabel"), LocalizedPowerCost()},
	         {TextBase::Get("AbilityCooldownLabel"), LocalizedCooldown()}}};
}

std::string Ability::LocalizedDuration() const
{
	return OneDecimal(Duration, "s");
}

std::string Ability::LocalizedCooldown() const
{
	return OneDecimal(Cooldown, "s");
}

std::string Ability::LocalizedRange() const
{
	return OneDecimal(Range, "m");
}

std::string Ability::LocalizedPowerCost() const
{
	constexpr float RELATIVE_COST = Abilities::AbilityManager::AbilityRelativeCostIncreasePerLevel;
	// Without an owner the cost is worked out for level 1.
	const int level = m_AbilityOwner != nullptr ? m_AbilityOwner->Level() : 1;
	const float cost = (static_cast<float>(level) + PowerCost) * RELATIVE_COST;
	// From 10 up the fraction is cut off, not rounded: 12.7 is shown as 12.
	return cost < 10.0f ? FormatNumber(cost, 1) : FormatNumber(std::trunc(cost), 0);
}

std::string Ability::LocalizedTarget() const
{
	return TextBase::Get("AbilityTarget_" + (m_Target.empty() ? "None" : m_Target));
}

std::string Ability::GetLocalizedValueName(int inIndex) const
{
	// Checked against the list of names, not FindValue, since there may be fewer names than
	// values.
	const bool hasName = inIndex >= 0 && inIndex < static_cast<int>(m_UpgradeName.size());
	return hasName ? TextBase::Get("AbilityUpgradeName_" + m_UpgradeName[static_cast<std::size_t>(inIndex)]) : "";
}

std::string Ability::GetLocalizedValueDescription(int inIndex) const
{
	const bool hasName = inIndex >= 0 && inIndex < static_cast<int>(m_UpgradeName.size());
	return hasName ? TextBase::Get("AbilityUpgradeDesc_" + m_UpgradeName[static_cast<std::size_t>(inIndex)]) : "";
}

int Ability::UnlockPrice() const
{
	// Depends on the required level, not the owner's: 9 costs 25, 10 costs 50 and 20 costs 100.
	return m_BaseUnlockLevel < 10 ? 25 : m_BaseUnlockLevel < 20 ? 50 : 100;
}

bool Ability::CanBeUnlocked() const
{
	// An ability without an owner can't be unlocked, whatever its level.
	return m_AbilityOwner != nullptr && m_AbilityOwner->Level() >= m_BaseUnlockLevel;
}

bool Ability::AllwaysUnlocked() const
{
	// Decided by type alone; the stored m_Unlocked flag isn't consulted.
	return m_AbilityType == ::AbilityType::CrouchControl || m_AbilityType == ::AbilityType::Sprint ||
	       m_AbilityType == ::AbilityType::ExplosiveWeapons;
}

void Ability::SetUnlocked(bool inIsUnlocked)
{
	m_Unlocked = inIsUnlocked;
	OnAbilityChanged(*this);
}

void Ability::UnlockAbility()
{
	SetUnlocked(true);
	CheckFullUpgrade();
	// SetUnlocked has already made this call, but before m_FullyUpgraded was refreshed.
	OnAbilityChanged(*this);
}

bool Ability::CanBeEquipped() const
{
	return Unlocked() && (m_AbilityClass == ::AbilityClass::Special || m_AbilityClass == ::AbilityClass::Class);
}

void Ability::SetEquipped(bool inIsEquipped)
{
	// Stores the flag as given. Whether the ability may be equipped is a separate question,
	// answered by CanBeEquipped.
	m_Equipped = inIsEquipped;
	OnAbilityChanged(*this);
}

void Ability::ResetValues()
{
	SetUnlocked(false);
	m_Equipped = false;
	for (int i = 0; i < AbilityValueCount(); ++i)
	{
		// Going through SetUpgradeLevel also refreshes m_FullyUpgraded.
		SetUpgradeLevel(i, 0);
	}
}

const Ability::UpgradeValue* Ability::FindValue(int inIndex) const
{
	// The pointer goes into m_Values, so it must not be kept while values are being added.
	return inIndex >= 0 && inIndex < AbilityValueCount() ? &m_Values[static_cast<std::size_t>(inIndex)] : nullptr;
}

int Ability::GetUpgradeLevel(int inIndex) const
{
	const UpgradeValue* value = FindValue(inIndex);
	return value != nullptr ? value->Level : 0;
}

int Ability::GetMaxUpgradeLevel(int inIndex) const
{
	const UpgradeValue* value = FindValue(inIndex);
	// Levels count from 0, so three figures give a highest level of 2.
	return value != nullptr ? static_cast<int>(value->Figures.size()) - 1 : 0;
}

void Ability::SetUpgradeLevel(int inIndex, int inLevel)
{
	if (FindValue(inIndex) != nullptr)
	{
		// Clamping keeps the level a valid index into the figures, on which GetValue relies. With
		// three figures, 5 becomes 2 and -1 becomes 0.
		m_Values[static_cast<std::size_t>(inIndex)].Level = std::clamp(inLevel, 0, GetMaxUpgradeLevel(inIndex));
		CheckFullUpgrade();
		OnAbilityChanged(*this);
	}
}

// Raises one value by one level per call, filling the first value completely before touching the
// second.
void Ability::DebugUpgrade()
{
	for (int i = 0; i < AbilityValueCount(); ++i)
	{
		if (GetUpgradeLevel(i) < GetMaxUpgradeLevel(i))
		{
			SetUpgradeLevel(i, GetUpgradeLevel(i) + 1);
			return;
		}
	}
}

float Ability::GetValue(int inIndex) const
{
	const UpgradeValue* value = FindValue(inIndex);
	// With the figures 10, 15 and 25, level 1 gives 15.
	return value != nullptr ? value->Figures[static_cast<std::size_t>(value->Level)] : 0.0f;
}

AbilityEffectType Ability::GetValueType(int inIndex) const
{
	const UpgradeValue* value = FindValue(inIndex);
	return value != nullptr ? value->Type : AbilityEffectType::Undefined;
}

int Ability::GetValueIndex(AbilityEffectType inType) const
{
	// The first entry of that type counts. Callers must check for -1 before using the result as an
	// index.
	const auto found = std::find_if(m_Values.begin(), m_Values.end(),
	                                [=](const UpgradeValue& inValue) { return inValue.Type == inType; });
	return found != m_Values.end() ? static_cast<int>(found - m_Values.begin()) : -1;
}

int Ability::GetValueIndex(const std::string& inType) const
{
	const std::optional<AbilityEffectType> type = engine::EnumFromName<AbilityEffectType>(inType);
	if (!type)
	{
		engine::Log::Error("Can't parse as ability value: " + inType);
		return -1;
	}
	return GetValueIndex(*type);
}

void Ability::CheckFullUpgrade()
{
	m_FullyUpgraded = std::all_of(m_Values.begin(), m_Values.end(), [](const UpgradeValue& inValue) {
		// Three figures are exhausted at level 2, as 2 + 1 reaches 3. An ability without values
		// counts as fully upgraded.
		return inValue.Level + 1 >= static_cast<int>(inValue.Figures.size());
	});
}

DataNode Ability::SerializeState() const
{
	DataNode node(NameOf(m_AbilityType));
	node.AddBool("Unlocked", m_Unlocked);
	DataNode& levels = node.AddNode("Levels");
	for (const UpgradeValue& value : m_Values)
	{
		// Levels are stored under the effect's name, not its index, so reordering the values in
		// the data doesn't mix up saved levels.
		levels.AddInt(NameOf(value.Type), value.Level);
	}
	return node;
}

void Ability::DeserializeState(const DataNode& inParent)
{
	// The parent holds one node per ability, named by type as SerializeState names it. If there is
	// none, the ability keeps its present state.
	const DataNode* state = inParent.FindNode(NameOf(m_AbilityType));
	if (state == nullptr)
	{
		engine::Log::Error(NameOf(m_AbilityType) + " - not saved");
		return;
	}
	SetUnlocked(state->FindBoolValue("Unlocked"));
	if (const DataNode* levels = state->FindNode("Levels"))
	{
		for (const DataNode& saved : *levels)
		{
			const int index = GetValueIndex(saved.Name.value_or(""));
			int level = 0;
			if (index < 0)
			{
				// A level that can't be matched or read is skipped, and the remaining ones are
				// still restored.
				engine::Log::Warning("Possible loading error in serialized ability");
			}
			else if (!saved.ReadAsInt(level))
			{
				engine::Log::Error("Can't parse as int - " + saved.Content.value_or(""));
			}
			else
			{
				// The ability data may have fewer levels than when this was saved.
				m_Values[static_cast<std::size_t>(index)].Level = std::clamp(level, 0, GetMaxUpgradeLevel(index));
			}
		}
	}
	// Needed because the loop writes the levels directly, without SetUpgradeLevel.
	CheckFullUpgrade();
}
