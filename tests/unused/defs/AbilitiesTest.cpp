/*
 * Exercises the ability classes on a small data set that the fixture writes to storage before each
 * test. An AbilityManager built in a test reads these records, and the tests then change its
 * level, points, equipment and saved state through it. Other tests format single effects with the
 * texts from the same fixture, or let a sync component fill the shared repository from a fake
 * backend. Complaints in the log count as results too, so LogLines is created before the calls it
 * watches.
 */
#include "engine/core/ComponentType.h"
#include "engine/core/Resources.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Storage.h"
#include "engine/core/Time.h"
#include "game/backend/services/BackendService.h"
#include "game/core/data/DataNode.h"
#include "game/core/text/TextBase.h"
#include "tests/support/FakeBackend.h"
#include "tests/support/LogLines.h"
#include "tests/support/Processes.h"
#include "unused/backend/title/PlayFabAbility.h"
#include "unused/defs/abilities/Ability.h"
#include "unused/defs/abilities/AbilityEffect.h"
#include "unused/defs/abilities/AbilityManager.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <limits>
#include <tuple>

using Abilities::AbilityManager;
using ::testing::Contains;
using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace
{

// Four valid abilities and several faulty records, with the texts that they need.
class AbilitiesTest : public testing::Test
{
protected:
	AbilitiesTest()
	{
		// Faults are mixed in with valid entries on purpose: a text among numbers, an unknown
		// effect, an empty list, an empty upgrade, repeated IDs and an ID that cannot be parsed.
		// Numbers from these records return in the expectations below, so a change here affects
		// several tests.
		engine::Storage::Write("data/Abilities/Abilities.json", R"([
		    {"ID": "Jammer", "Type": "Special", "UnlockLevel": 9, "Powercost": 1990, "Duration": 4,
		     "Upgrades": [{"Accuracy": [0.1, "x", 0.3]}, {"Zoom": [1, 2]}, {"Nonsense": [1]}, {"Speed": []}, {}]},
		    {"ID": "Sprint", "Type": "General", "Upgrades": [{"Accuracy": [5]}, {"Sprint": [0, 1]}]},
		    {"ID": "Heal", "Type": "Class", "Character": "Marlow", "CharLocked": "True", "Powercost": 100},
		    {"ID": "TripMine", "Type": "Special"},
		    {"ID": "Shurikens", "Type": "Special"}, {"ID": "Jammer", "Type": "Weapon"},
		    {"ID": "Nobody", "Type": "Special"}, {"ID": "Heal"}])");
		engine::Storage::Write("data/TextBaseSettings.json",
		                       R"({"m_StandardTextFiles": ["Texts"],
		                        "m_AvailableLanguages": [{"m_LanguageId": "English", "m_LanguageName": "English"},
		                                                 {"m_LanguageId": "Russian", "m_LanguageName": "Русский"}]})");
		// Accuracy's English text has a second placeholder that no value fills, and the Russian
		// one does not.
		engine::Storage::Write("data/Texts.csv", "KEYID,English,Russian\nAbilityEffect_Accuracy,+{0} of {1},+{0}\n"
		                                         "AbilityEffect_Genesis,Again,Снова\n");
		engine::Resources::SetDataFolder(engine::Storage::Folder() + "/data");
	}
};

} // namespace

TEST_F(AbilitiesTest, InvalidDataAreSkippedAndLogged)
{
	const LogLines log;
	const AbilityManager abilities;
	// Jammer, Sprint, Heal and TripMine count. Shurikens, Nobody and the repeated records do not.
	ASSERT_EQ(abilities.AllAbilities().size(), 4u);
	const Ability& jammer = *abilities.GetAbility(AbilityType::Jammer);
	EXPECT_EQ(jammer.AbilityClass(), AbilityClass::Special) << "the first ability of a class is kept";
	// Only Accuracy and Zoom count; the unknown effect, the empty list and the empty upgrade add
	// no value.
	EXPECT_EQ(jammer.AbilityValueCount(), 2);
	EXPECT_EQ(jammer.GetMaxUpgradeLevel(0), 2);
	for (const char* complaint :
	     {"Can't parse float value x in ability Accuracy", "Can't parse Nonsense as ability value!",
	      "Duplicated ability in resources: Jammer", "Can't parse ability type Nobody",
	      "ERROR! Duplicated ability value type Accuracy in Sprint"})
	{
		EXPECT_THAT(log.Complaints(), Contains(complaint));
	}
}

TEST_F(AbilitiesTest, ExperienceRaisesTheLevel)
{
	AbilityManager abilities;
	int levels = 0;
	int experiences = 0;
	abilities.OnLevelChange.Add([&](AbilityManager&) { ++levels; });
	abilities.OnExpChange.Add([&](AbilityManager&) { ++experiences; });
	// Level 1 takes 270 and level 2 takes 504, together 774, which leaves 26 of the 800 at level
	// 3. The level event comes once for each level gained, the experience event once for the call.
	abilities.AddExperience(800);
	EXPECT_EQ(abilities.Level(), 3);
	EXPECT_EQ(abilities.Experience(), 26);
	EXPECT_EQ(abilities.UnlockPoints(), 2);
	EXPECT_EQ(abilities.UpgradePoints(), 4);
	EXPECT_EQ(levels, 2);
	EXPECT_EQ(experiences, 1);

	const std::pair<int, int> curve[] = {{1, 270}, {2, 504}, {3, 866}, {10, 6551}, {19, 21069}, {20, 0}};
	for (const auto& [level, experience] : curve)
	{
		// Levels can also be set downwards, as here from 3 to 1.
		abilities.SetLevel(level);
		EXPECT_EQ(abilities.ExperienceForNextLevel(), experience) << "at level " << level;
	}
	abilities.SetLevel(19);
	// Level 19 needs 21069; the rest of the 30000 is dropped.
	abilities.AddExperience(30000);
	EXPECT_EQ(abilities.Level(), 20);
	EXPECT_EQ(abilities.Experience(), 0) << "there is no level after the last one";

	abilities.SetLevel(19);
	const LogLines log;
	abilities.AddExperience(0);
	abilities.AddExperience(1);
	// One point is already there, so adding the largest int would overflow. It is refused with a
	// complaint, like the zero above, and the experience stays at 1.
	abilities.AddExperience(std::numeric_limits<int>::max());
	EXPECT_EQ(abilities.Experience(), 1);
	EXPECT_EQ(log.Complaints().size(), 2u);
}

TEST_F(AbilitiesTest, AtMostTwoAbilitiesAreEquipped)
{
	AbilityManager abilities;
	for (const AbilityType type : {AbilityType::Jammer, AbilityType::Heal, AbilityType::TripMine})
	{
		// An index of -1 leaves the slot to the manager. With both slots taken, the ability
		// equipped first drops out, so Jammer makes room for TripMine and Heal is left in the
		// first slot.
		abilities.EquipAbility(type, -1);
	}
	EXPECT_EQ(abilities.EquippedAbilityIndex(AbilityType::Jammer), -1);
	EXPECT_FALSE(abilities.GetAbility(AbilityType::Jammer)->Equipped());
	EXPECT_EQ(abilities.EquippedAbility1()->AbilityType(), AbilityType::Heal);
	EXPECT_EQ(abilities.EquippedAbility2()->AbilityType(), AbilityType::TripMine);

	abilities.ResetEqipped();
	// An index past the last slot ends up in the second one, even though the first is empty.
	abilities.EquipAbility(AbilityType::Jammer, 5);
	EXPECT_EQ(abilities.EquippedAbility1(), nullptr);
	EXPECT_EQ(abilities.EquippedAbility2()->AbilityType(), AbilityType::Jammer);
	// Looks up by effect: Jammer is the ability with Zoom.
	EXPECT_TRUE(abilities.HasAbility(AbilityEffectType::Zoom));
}

TEST_F(AbilitiesTest, SavedStateIsRestoredWithinTheCurrentLimits)
{
	AbilityManager saved;
	saved.SetLevel(5);
	saved.GetAbility(AbilityType::Jammer)->UnlockAbility();
	saved.GetAbility(AbilityType::Jammer)->SetUpgradeLevel(0, 2);
	// Slots count from zero, so this is the one that EquippedAbility2 returns.
	saved.EquipAbility(AbilityType::Jammer, 1);
	saved.AddPermanentAbility(AbilityEffect(AbilityEffectType::Accuracy, 0.5f));
	DataParsing::DataNode state = saved.Serialize();
	// The saved state exceeds the current data: its level is too high, and it has an unknown ability.
	state.FindNode("Abilities")->FindNode("Jammer")->FindNode("Levels")->FindNode("Zoom")->Content = "99";
	// An unknown name must not disturb the slots: Jammer is still expected in the second one after
	// loading.
	state.FindNode("Equipped")->AddString("", "Nobody");

	AbilityManager restored;
	restored.Deserialize(state);
	const Ability& jammer = *restored.GetAbility(AbilityType::Jammer);
	EXPECT_EQ(restored.Level(), 5);
	EXPECT_TRUE(jammer.Unlocked());
	// Zoom was saved as 99 and is cut to its highest level, whose value is 2. Accuracy was saved
	// at its highest level.
	EXPECT_TRUE(jammer.FullyUpgraded());
	EXPECT_EQ(jammer.GetValue(1), 2.0f);
	EXPECT_EQ(restored.EquippedAbility2(), &jammer);
	// Jammer's Accuracy is 0.3 at level 2, and the permanent effect adds 0.5. The 5 in Sprint's
	// record takes no part, because that entry was rejected as a duplicate.
	EXPECT_FLOAT_EQ(restored.GetAbilityValue(AbilityEffectType::Accuracy), 0.8f);

	restored.Reskill();
	EXPECT_EQ(restored.UnlockPoints(), 1);
	EXPECT_EQ(restored.UpgradePoints(), 3);
	EXPECT_FALSE(jammer.Unlocked());
	// Sprint was never unlocked by a call here, and Reskill does not lock it either.
	EXPECT_TRUE(restored.GetAbility(AbilityType::Sprint)->Unlocked());
}

TEST_F(AbilitiesTest, SavedLevelWithTooMuchExperienceStillRises)
{
	AbilityManager abilities;
	DataParsing::DataNode state = abilities.Serialize();
	// Level 1 needs only 270, so this state could not arise by gaining experience. ForceLevelUp
	// must still get from it to the level asked for.
	state.FindNode("Experience")->Content = "1000";
	abilities.Deserialize(state);
	abilities.ForceLevelUp(10);
	EXPECT_EQ(abilities.Level(), 10);
}

TEST_F(AbilitiesTest, PowerCostIsFormattedShortly)
{
	AbilityManager abilities;
	const Ability& jammer = *abilities.GetAbility(AbilityType::Jammer);
	EXPECT_EQ(abilities.GetAbility(AbilityType::Heal)->LocalizedPowerCost(), "0.5");
	EXPECT_EQ(jammer.LocalizedPowerCost(), "10.0");
	abilities.SetLevel(10);
	// The cost is the same 1990 as before; only the manager's level has changed, so the text
	// depends on both.
	EXPECT_EQ(jammer.LocalizedPowerCost(), "10");
	EXPECT_EQ(jammer.LocalizedDuration(), "4.0 s");
}

TEST_F(AbilitiesTest, EffectValuesAreFormattedByType)
{
	// The type decides between a percentage and a plain number. In these cases 5.0% and 2.0 keep a
	// decimal, while 25% and -150 have none, and large numbers are grouped.
	const std::tuple<AbilityEffectType, float, const char*> cases[] = {
	    {AbilityEffectType::Accuracy, 0.25f, "25%"},        {AbilityEffectType::Accuracy, 0.05f, "5.0%"},
	    {AbilityEffectType::Explorer, 0.5f, "50%"},         {AbilityEffectType::WeaponExplosiveDamage, 0.5f, "50%"},
	    {AbilityEffectType::ShockwaveHarm, 2.0f, "2.0"},    {AbilityEffectType::PowerSaverModule, 3.0f, "3.0"},
	    {AbilityEffectType::HpBonus, 1234567, "1,234,567"}, {AbilityEffectType::HpBonus, -150.0f, "-150"}};
	const LogLines log;
	for (const auto& [type, value, text] : cases)
	{
		EXPECT_EQ(AbilityEffect::GetVisualValue(type, value), text) << engine::EnumName(type);
	}
	EXPECT_THAT(log.Complaints(), IsEmpty());
	// An unknown type is still formatted, but it is logged.
	EXPECT_EQ(AbilityEffect::GetVisualValue(AbilityEffectType::Undefined, 1.0f), "1.0");
	EXPECT_THAT(log.Complaints(), ElementsAre("Unknown effect type Undefined"));

	// The language applies to all later texts, so it is changed after the English cases. Russian
	// groups digits with a no-break space and uses a decimal comma.
	TextLocalization::TextBase::SetCurrentLanguage("Russian");
	EXPECT_EQ(AbilityEffect::GetVisualValue(AbilityEffectType::Genesis, 1500.5f), "1\u00A0500,5");
}

TEST_F(AbilitiesTest, EffectsAreDescribedAndCompared)
{
	AbilityEffect own(AbilityEffectType::Accuracy, 0.35f);
	EXPECT_EQ(own.LocalizedDescription(), "+35% of {1}") << "other placeholders are kept";
	EXPECT_EQ(own.GetNegativeDescription(), "-35% of {1}");
	const AbilityEffect zoom(AbilityEffectType::Zoom, 9.0f);
	const AbilityEffect worse(AbilityEffectType::Accuracy, 0.3f);
	const AbilityEffect better(AbilityEffectType::Accuracy, 0.6f);
	const AbilityEffect alike(AbilityEffectType::Accuracy, 0.3501f);
	// Zoom is another type and is ignored. Against 0.3 the effect is 5% ahead, which is shown in
	// green.
	EXPECT_EQ(own.GetLocalizedDescription({&zoom, &worse}), "+35% of {1}\n<color=#20FF20>+5.0%</color>");
	// A lead of the other effect is shown in red. This negative percentage keeps its decimal,
	// unlike the 25% in the test above.
	EXPECT_EQ(own.GetLocalizedDescription({&better}), "+35% of {1}\n<color=#FF0000>-25.0%</color>");
	// A difference of 0.0001 is too small for a second line.
	EXPECT_EQ(own.GetLocalizedDescription({&alike}), "+35% of {1}");
	EXPECT_EQ(AbilityEffect(AbilityEffectType::Genesis, 1.0f).GetLocalizedDescription({&worse}), "Again");

	int changes = 0;
	own.ValueChanged.Add([&](AbilityEffect&, const EffectValueChangedEventArgs& inChange) {
		// An unexpected event adds 100, so a total of 1 proves a single event with the right
		// values. Setting the value it already has must raise none.
		changes += inChange.OldValue == 0.35f && inChange.NewValue == 0.5f ? 1 : 100;
	});
	own.SetValue(0.35f);
	own.SetValue(0.5f);
	EXPECT_EQ(changes, 1);
}

namespace
{

void FetchAbilities()
{
	// The component starts the request on its own, but frames have to run before the answer
	// reaches the repository.
	engine::SceneObject::Create("Sync").AddComponent<PlayFabAbilitySync>();
	RunFrames(0.2, 1000.0);
}

} // namespace

TEST_F(AbilitiesTest, BackendAbilitiesAreStoredByName)
{
	const PlayFabAbilityRepository& repository = PlayFabAbilityRepository::Instance();
	FakeBackend& backend = FakeBackend::Install();
	// Jammer comes twice, and the custom data of TripMine cannot be parsed.
	backend.On("GetCatalogItems", R"({"Catalog": [{"ItemId": "Jammer", "CustomData": "{\"Cooldown\": 12}"},
	    {"ItemId": "TripMine", "CustomData": "broken"}, {"ItemId": "Jammer", "CustomData": "{\"Cooldown\": 13}"}]})");
	FetchAbilities();
	EXPECT_TRUE(repository.m_Loaded);
	// TripMine is stored in spite of its custom data, and the first Jammer wins, with a cooldown
	// of 12.
	EXPECT_EQ(repository.GetAbilities().size(), 2u);
	EXPECT_EQ(repository.GetAbilityByEnum(AbilityType::Jammer)->Cooldown, 12.0f);
	// The catalogue does not give this value, so it is the default.
	EXPECT_EQ(repository.GetAbilityByEnum(AbilityType::Jammer)->LevelUpgradeMultiplier, 1.05f);
	EXPECT_EQ(repository.GetAbilityByEnum(AbilityType::Heal), nullptr);

	backend.On("GetCatalogItems", FakeBackend::Answer([](const Json&) { return std::nullopt; }));
	FetchAbilities();
	EXPECT_FALSE(repository.m_Loaded);
	EXPECT_TRUE(repository.m_LoadingFailedFlag);
	// A failed request keeps the abilities of the earlier one.
	EXPECT_EQ(repository.GetAbilities().size(), 2u);
}
