/*
 * Keeps a character's level, experience and points, and the abilities they are spent on.
 * Construction loads the abilities from a resource and then indexes their values by effect type,
 * so that GetAbilityValue can find the provider of an effect directly. Experience flows through
 * SetExperience, which pays for levels and lets IncreaseLevel hand out points; each setter reports
 * its change through Raise. The list of equipped abilities and the flag in each ability describe
 * the same state, so the equipping methods update both. Serialize and Deserialize carry the
 * progress, while the abilities' definitions come from the resource.
 */
#include "unused/defs/abilities/AbilityManager.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "game/core/data/DataNodeJson.h"
#include "unused/defs/abilities/Ability.h"
#include "unused/defs/abilities/AbilityEffect.h"

#include <algorithm>
#include <cmath>
#include <limits>

using DataParsing::DataNode;
using DataParsing::DataNodeJson;

namespace Abilities
{

namespace
{

constexpr const char* LEVEL_ERROR = "Exception in on level  handler";
constexpr const char* POINTS_ERROR = "Exception in on on points change handler";
constexpr const char* EXPERIENCE_ERROR = "Exception in on exp handler";
// Written by Serialize and recognized by DeserializeEquipped, so a new text here would make saves
// with an empty slot unreadable at that place.
constexpr const char* EMPTY_PLACE = "none";

std::string NameOf(AbilityType inType)
{
	return std::string(engine::EnumName(inType));
}

} // namespace

AbilityManager::AbilityManager()
{
	Initialize();
}

// Defined here because destroying the unique_ptrs needs the complete Ability type, which the
// header only declares.
AbilityManager::~AbilityManager() = default;

void AbilityManager::Initialize()
{
	const std::optional<DataNode> data =
	    DataNodeJson::FromJsonResource("Abilities/Abilities", DataNodeJson::OuterNode::Keep);
	if (!data)
	{
		engine::Log::Error("Can't load abilities resources!!!!");
		return;
	}
	for (const DataNode& entry : *data)
	{
		std::unique_ptr<Ability> ability = Ability::CreateAbility(entry, this);
		if (ability == nullptr)
		{
			engine::Log::Warning("Failed to load ability node!");
		}
		else if (FindAbility(ability->AbilityType()) != nullptr)
		{
			// The first entry of a type wins, and the later one is destroyed at the end of this
			// pass.
			engine::Log::Error("Duplicated ability in resources: " + NameOf(ability->AbilityType()));
		}
		else if (ability->AbilityType() != AbilityType::Shurikens)
		{
			// Set before the ability is added, so the size is its future position. Entries that
			// are left out use up no index.
			ability->SetAbilityIndex(static_cast<int>(m_Abilities.size()));
			m_Abilities.push_back(std::move(ability));
		}
	}
	// Must come last, since it walks the finished list. The pointers it stores stay valid because
	// the unique_ptrs own the abilities outside the vector.
	InitializeAbilityValues();
}

void AbilityManager::InitializeAbilityValues()
{
	for (const std::unique_ptr<Ability>& ability : m_Abilities)
	{
		for (int i = 0; i < ability->AbilityValueCount(); ++i)
		{
			const AbilityEffectType type = ability->GetValueType(i);
			// An existing entry isn't replaced by emplace, so the first ability with an effect
			// type remains its provider. Undefined values can't be looked up by type.
			if (type != AbilityEffectType::Undefined &&
			    !m_AbilityValues.emplace(type, AbilityValuePointer{ability.get(), i}).second)
			{
				engine::Log::Error("ERROR! Duplicated ability value type " + std::string(engine::EnumName(type)) +
				                   " in " + NameOf(ability->AbilityType()));
			}
		}
	}
}

// Keeps a listener's exception from interrupting the caller. Without this, a throw during
// IncreaseLevel could leave the level raised but its points not granted. Only exceptions derived
// from std::exception are caught.
void AbilityManager::Raise(const AbilityCallback& inEvent, const char* inErrorText)
{
	try
	{
		inEvent.Raise(*this);
	}
	catch (const std::exception& error)
	{
		engine::Log::Error(error.what());
		engine::Log::Error(inErrorText);
	}
}

// Grants no points, which is why Deserialize can use it without changing the saved ones. The event
// is raised even if the level stays the same.
void AbilityManager::SetLevel(int inLevel)
{
	m_Level = std::clamp(inLevel, 1, PlayerLevelCap);
	Raise(OnLevelChange, LEVEL_ERROR);
}

int AbilityManager::ExperienceForNextLevel() const
{
	if (m_Level >= PlayerLevelCap)
	{
		return 0;
	}
	constexpr float E = 2.7182817f;
	// The same as level to the power of 1.85. Level 1 costs (1 + 2) * 90 = 270, and level 2 costs
	// (3.605 + 2) * 90, cut to 504.
	const float curve = std::pow(E, ExperienceExpMul * std::log(static_cast<float>(m_Level)));
	return static_cast<int>((curve + ExperienceBase) * ExperienceCompensation);
}

void AbilityManager::SetExperience(int inExperience)
{
	if (m_Level >= PlayerLevelCap)
	{
		m_Experience = 0;
		return;
	}
	m_Experience = inExperience;
	// Pays for as many levels as the experience covers. At level 1, 800 leaves 530 after the first
	// payment and 26 after the second, so the character ends at level 3.
	while (m_Level < PlayerLevelCap && m_Experience >= ExperienceForNextLevel())
	{
		// Must come before IncreaseLevel, because the price depends on the current level.
		m_Experience -= ExperienceForNextLevel();
		IncreaseLevel();
	}
	if (m_Level >= PlayerLevelCap)
	{
		// Experience left over on reaching the cap is dropped.
		m_Experience = 0;
	}
	Raise(OnExpChange, EXPERIENCE_ERROR);
}

void AbilityManager::AddExperience(int inAmount)
{
	if (inAmount < 1)
	{
		engine::Log::Error("Attempt to add zero or less then zero exp " + std::to_string(inAmount));
	}
	else if (m_Level < PlayerLevelCap && inAmount > std::numeric_limits<int>::max() - m_Experience)
	{
		engine::Log::Error("Too much experience! Attempt to add " + std::to_string(inAmount) + " to " +
		                   std::to_string(m_Experience));
	}
	else if (m_Level < PlayerLevelCap)
	{
		SetExperience(m_Experience + inAmount);
	}
}

void AbilityManager::IncreaseLevel()
{
	SetLevel(m_Level + 1);
	SetUnlockPoints(m_UnlockPoints + UnlockPointsPerLevel);
	SetUpgradePoints(m_UpgradePoints + SkillPointsPerLevel);
}

// Tops the experience up to the price of the next level and lets SetExperience do the rest: 100 at
// level 1 becomes 270, which gives level 2 with nothing left.
void AbilityManager::ForceLevelUp()
{
	// The saved experience may already exceed what the next level needs.
	SetExperience(std::max(m_Experience, ExperienceForNextLevel()));
}

void AbilityManager::ForceLevelUp(int inTargetLevel)
{
	// One pass can gain several levels if much experience was saved, so the level is compared
	// again each time and may end above the target.
	while (m_Level < std::min(inTargetLevel, PlayerLevelCap))
	{
		ForceLevelUp();
	}
}

void AbilityManager::SetUnlockPoints(int inPoints)
{
	m_UnlockPoints = inPoints;
	Raise(OnUnlockPointsChange, POINTS_ERROR);
	Raise(OnPointsChange, POINTS_ERROR);
}

void AbilityManager::SetUpgradePoints(int inPoints)
{
	m_UpgradePoints = inPoints;
	Raise(OnUpgradePointsChange, POINTS_ERROR);
	Raise(OnPointsChange, POINTS_ERROR);
}

// Stays silent when nothing is found, so it suits mere questions such as HasAbility and the check
// for duplicates. GetAbility adds the error message.
Ability* AbilityManager::FindAbility(AbilityType inType) const
{
	const auto found =
	    std::find_if(m_Abilities.begin(), m_Abilities.end(),
	                 [=](const std::unique_ptr<Ability>& inAbility) { return inAbility->AbilityType() == inType; });
	return found != m_Abilities.end() ? found->get() : nullptr;
}

Ability* AbilityManager::GetAbility(AbilityType inType) const
{
	Ability* ability = FindAbility(inType);
	if (ability == nullptr)
	{
		engine::Log::Error("Unknown type of ability " + NameOf(inType));
	}
	return ability;
}

int AbilityManager::GetAbilityUnlockedCount() const
{
	return static_cast<int>(std::count_if(m_Abilities.begin(), m_Abilities.end(),
	                                      [](const auto& inAbility) { return inAbility->Unlocked(); }));
}

int AbilityManager::GetAbilityUpgradedCount() const
{
	return static_cast<int>(std::count_if(m_Abilities.begin(), m_Abilities.end(), [](const auto& inAbility) {
		// Looks at the first two values only. GetUpgradeLevel returns 0 for a missing one, so
		// abilities with fewer values need no special case.
		return inAbility->Unlocked() && (inAbility->GetUpgradeLevel(0) > 0 || inAbility->GetUpgradeLevel(1) > 0);
	}));
}

bool AbilityManager::HasAbility(AbilityType inType, bool inCheckEquipped) const
{
	const Ability* ability = FindAbility(inType);
	return ability != nullptr && ability->Unlocked() && (!inCheckEquipped || ability->Equipped());
}

// Asks for an equipped provider of the effect; a permanent bonus of that type doesn't count.
bool AbilityManager::HasAbility(AbilityEffectType inType) const
{
	const auto found = m_AbilityValues.find(inType);
	return found != m_AbilityValues.end() && found->second.m_Ability->Equipped();
}

Ability* AbilityManager::EquippedAbility(std::size_t inIndex) const
{
	// The list grows only as slots are filled, so it can be shorter than the number of slots.
	return inIndex < m_EquippedAbilities.size() ? m_EquippedAbilities[inIndex] : nullptr;
}

int AbilityManager::EquippedAbilityIndex(AbilityType inType) const
{
	const auto found =
	    std::find_if(m_EquippedAbilities.begin(), m_EquippedAbilities.end(), [=](const Ability* inAbility) {
		    return inAbility != nullptr && inAbility->AbilityType() == inType;
	    });
	return found != m_EquippedAbilities.end() ? static_cast<int>(found - m_EquippedAbilities.begin()) : -1;
}

void AbilityManager::EquipAbility(AbilityType inType, int inSlotIndex)
{
	// Also stops a move to another slot: the ability has to be unequipped first.
	if (EquippedAbilityIndex(inType) >= 0)
	{
		engine::Log::Information("Ability already equipped!");
		return;
	}
	Ability* ability = GetAbility(inType);
	if (ability == nullptr)
	{
		return;
	}
	if (inSlotIndex < 0)
	{
		m_EquippedAbilities.push_back(ability);
		// With A and B equipped, appending C unequips A and leaves B in slot 0 and C in slot 1.
		if (m_EquippedAbilities.size() > MaxEquippedAbilities)
		{
			if (Ability* oldest = m_EquippedAbilities.front())
			{
				oldest->SetEquipped(false);
			}
			m_EquippedAbilities.erase(m_EquippedAbilities.begin());
			// Iterates over a copy, so the loop stays valid even if a SetEquipped call leads to a
			// change of the list.
			for (Ability* remaining : std::vector(m_EquippedAbilities))
			{
				if (remaining != nullptr)
				{
					remaining->SetEquipped(true);
				}
			}
		}
	}
	else
	{
		// Slots past the end mean the last one: 5 becomes 1.
		const auto place = static_cast<std::size_t>(std::min(inSlotIndex, MaxEquippedAbilities - 1));
		// Places skipped by the growth become nullptr, so filling slot 1 of an empty list leaves
		// slot 0 empty.
		m_EquippedAbilities.resize(std::max(m_EquippedAbilities.size(), place + 1));
		if (Ability* former = std::exchange(m_EquippedAbilities[place], ability))
		{
			former->SetEquipped(false);
		}
	}
	ability->SetEquipped(true);
}

void AbilityManager::UnequipAbility(AbilityType inType)
{
	const int index = EquippedAbilityIndex(inType);
	if (index < 0)
	{
		engine::Log::Information("Ability not equipped!");
		return;
	}
	// Can't be nullptr, because EquippedAbilityIndex skips empty places.
	m_EquippedAbilities[static_cast<std::size_t>(index)]->SetEquipped(false);
	// The places behind move down, so the ability in slot 1 gets slot 0 when the first one is
	// unequipped.
	m_EquippedAbilities.erase(m_EquippedAbilities.begin() + index);
}

void AbilityManager::ResetEqipped()
{
	// The list is emptied before the flags change, so code that runs during SetEquipped already
	// sees no equipped ability.
	for (Ability* ability : std::exchange(m_EquippedAbilities, {}))
	{
		if (ability != nullptr)
		{
			ability->SetEquipped(false);
		}
	}
}

bool AbilityManager::CanReskill() const
{
	return std::any_of(m_Abilities.begin(), m_Abilities.end(),
	                   [](const auto& inAbility) { return inAbility->Unlocked() && !inAbility->AllwaysUnlocked(); });
}

void AbilityManager::Reskill()
{
	ResetEqipped();
	++m_ReskillCount;
	for (const std::unique_ptr<Ability>& ability : m_Abilities)
	{
		if (ability->Unlocked())
		{
			// Abilities that are always unlocked return no unlock point, or each reskill would
			// create new points.
			if (!ability->AllwaysUnlocked())
			{
				SetUnlockPoints(m_UnlockPoints + 1);
			}
			// Each level returns one point: levels 3 and 2 give back 5.
			SetUpgradePoints(m_UpgradePoints + ability->GetUpgradeLevel(0));
			SetUpgradePoints(m_UpgradePoints + ability->GetUpgradeLevel(1));
		}
		// Must follow the refund, which reads the levels that this sets to 0.
		ability->ResetValues();
	}
}

void AbilityManager::ResetAbilities()
{
	ResetEqipped();
	SetUpgradePoints(0);
	SetUnlockPoints(0);
	// Zero experience can't pay for a level, so the points set to 0 above stay 0.
	SetExperience(0);
	SetLevel(1);
	m_LastProcessedLevel = 1;
	for (const std::unique_ptr<Ability>& ability : m_Abilities)
	{
		ability->ResetValues();
	}
	m_PermanentAbilityBonuses.clear();
}

void AbilityManager::AddPermanentAbility(const AbilityEffect& inEffect)
{
	// Bonuses of one type add up; a missing entry starts at 0.
	m_PermanentAbilityBonuses[inEffect.Type()] += inEffect.Value();
}

float AbilityManager::GetAbilityValue(AbilityEffectType inType) const
{
	const auto bonus = m_PermanentAbilityBonuses.find(inType);
	const auto pointer = m_AbilityValues.find(inType);
	return (bonus != m_PermanentAbilityBonuses.end() ? bonus->second : 0.0f) +
	       (pointer != m_AbilityValues.end() ? pointer->second.m_Ability->GetValue(pointer->second.m_AbilityIndex)
	                                         : 0.0f);
}

DataNode AbilityManager::Serialize() const
{
	DataNode root{std::string(SaveNodeName)};
	root.AddInt("UpgradePoints", m_UpgradePoints);
	root.AddInt("UnlockPoints", m_UnlockPoints);
	root.AddInt("CharacterLevel", m_Level);
	root.AddInt("CharacterLastLevel", m_LastProcessedLevel);
	root.AddInt("ReskillCount", m_ReskillCount);
	root.AddInt("Experience", m_Experience);
	DataNode& abilities = root.AddNode("Abilities");
	for (const std::unique_ptr<Ability>& ability : m_Abilities)
	{
		abilities.AddNode(ability->SerializeState());
	}
	DataNode& equipped = root.AddNode("Equipped");
	equipped.IsList = true;
	for (const Ability* ability : m_EquippedAbilities)
	{
		// Empty slots are written too, so that the position in the list gives the slot when
		// loading.
		equipped.AddString("", ability != nullptr ? NameOf(ability->AbilityType()) : EMPTY_PLACE);
	}
	DataNode& permanent = root.AddNode("Permanent");
	for (const auto& [type, bonus] : m_PermanentAbilityBonuses)
	{
		permanent.AddFloat(std::string(engine::EnumName(type)), bonus);
	}
	return root;
}

void AbilityManager::Deserialize(const DataNode& inRoot)
{
	SetUpgradePoints(inRoot.FindIntValue("UpgradePoints"));
	SetUnlockPoints(inRoot.FindIntValue("UnlockPoints"));
	SetLevel(inRoot.FindIntValue("CharacterLevel", 1));
	m_LastProcessedLevel = inRoot.FindIntValue("CharacterLastLevel", m_Level);
	m_ReskillCount = inRoot.FindIntValue("ReskillCount");
	// Assigned directly, because SetExperience could raise the level and grant points again.
	// ExperienceCheck does that step when it is wanted.
	m_Experience = inRoot.FindIntValue("Experience");
	const DataNode* abilities = inRoot.FindNode("Abilities");
	if (abilities == nullptr)
	{
		engine::Log::Warning("No ability levels saved!");
		return;
	}
	for (const std::unique_ptr<Ability>& ability : m_Abilities)
	{
		ability->DeserializeState(*abilities);
	}
	DeserializeEquipped(inRoot);
	DeserializePermanent(inRoot);
}

void AbilityManager::DeserializeEquipped(const DataNode& inRoot)
{
	ResetEqipped();
	const DataNode* equipped = inRoot.FindNode("Equipped");
	if (equipped == nullptr)
	{
		return;
	}
	int place = 0;
	for (const DataNode& child : *equipped)
	{
		const std::string name = child.Content.value_or("");
		const std::optional<AbilityType> type = engine::EnumFromName<AbilityType>(name);
		if (type)
		{
			// The place is never negative, so this fills a certain slot and doesn't append.
			EquipAbility(*type, place);
		}
		// Only a readable entry uses up a slot. After an unknown name, the next entry takes its
		// place.
		if (type || name == EMPTY_PLACE)
		{
			++place;
		}
		else
		{
			engine::Log::Error("Can't parse " + name + " as ability type!");
		}
	}
}

void AbilityManager::DeserializePermanent(const DataNode& inRoot)
{
	const DataNode* permanent = inRoot.FindNode("Permanent");
	if (permanent == nullptr)
	{
		return;
	}
	for (const DataNode& child : *permanent)
	{
		const std::string name = child.Name.value_or("");
		const std::optional<AbilityEffectType> type = engine::EnumFromName<AbilityEffectType>(name);
		float bonus = 0.0f;
		if (!type)
		{
			engine::Log::Error("Can't parse node as effect type " + name);
		}
		else if (child.ReadAsFloat(bonus))
		{
			// Replaces the value instead of adding to it, since the save holds the total.
			m_PermanentAbilityBonuses[*type] = bonus;
		}
	}
}

} // namespace Abilities
