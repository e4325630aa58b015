#include "game/menus/loadouts/turntable/MenuModels.h"

#include "engine/animation/Animator.h"
#include "engine/core/Scene.h"
#include "game/core/scene/Extensions.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/defs/characters/PlayerDefs.h"
#include "game/defs/weapons/WeaponID.h"

#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using engine::Ref;
using engine::SceneObject;
using PlayerDefs::PlayerCharacter;
using SpriteLoader::ItemType;
using SpriteLoader::SideFilter;
using ::testing::IsEmpty;

namespace
{

class MenuModelsTest : public ::testing::Test
{
protected:
	void Start(const std::string& inItem, ItemType inType, PlayerCharacter inCharacter = PlayerCharacter::Rigby,
	           bool inReplaces = true)
	{
		m_Models.StartTask(
		    m_Models.LoadItem(inItem, inType, SideFilter::Heister, false, inCharacter, &m_Root, false, inReplaces, 0));
	}
	SceneObject* Load(const std::string& inItem, ItemType inType, PlayerCharacter inCharacter = PlayerCharacter::Rigby)
	{
		Start(inItem, inType, inCharacter);
		RunSeconds(0.3);
		return m_Models.LastLoadedSceneObject();
	}

	LogLines m_Log;
	SceneObject& m_Root = SceneObject::Create("Root");
	MenuModels& m_Models = SceneObject::Create("Models").AddComponent<MenuModels>();
};

template <class Id>
std::string NameOf(Id inId)
{
	return std::string(engine::EnumName(inId));
}

} // namespace

TEST_F(MenuModelsTest, NewCharacterTakesOverMaskAndWeapon)
{
	const Ref<SceneObject> first = Load("Rigby", ItemType::Character);
	ASSERT_TRUE(first);
	const Ref<SceneObject> mask = Load("Rigby", ItemType::Mask);
	const Ref<SceneObject> weapon = Load("M16", ItemType::PrimaryWeapon);
	const Ref<SceneObject> armour = Load("FlakJacket", ItemType::Armor);
	ASSERT_TRUE(mask && weapon && armour);
	EXPECT_EQ(armour->Parent(), first.Get());
	EXPECT_EQ(m_Models.LastLoadedSceneObjects()->size(), 1u);

	const Ref<SceneObject> second = Load("NoraVance", ItemType::Character, PlayerCharacter::NoraVance);
	ASSERT_TRUE(second);
	EXPECT_FALSE(first);
	EXPECT_FALSE(armour);
	EXPECT_EQ(m_Root.Children().size(), 1u);
	ASSERT_TRUE(mask && weapon);
	EXPECT_EQ(mask->Parent()->Name(), "Head");
	EXPECT_TRUE(mask->IsInSubtreeOf(*second));
	// Women's heads are smaller.
	EXPECT_LT(mask->LocalScale().X, 1.0f);
	EXPECT_EQ(weapon->Parent(), TransformUtilities::FindDeepChild(*second, "a_weapon_right_front"));
	const auto* animator = second->GetComponent<engine::Animator>();
	EXPECT_EQ(animator->GetInteger("Weapon_ID"), static_cast<int>(WeaponDefs::WeaponID::M16));
	EXPECT_TRUE(animator->GetBool("Is_female"));
	EXPECT_EQ(second->LocalPosition(), engine::Vector3());
	EXPECT_THAT(m_Log.Complaints(), IsEmpty());
}

TEST_F(MenuModelsTest, OnlyTheLastOfTwoConcurrentLoadsIsShown)
{
	Start("Rigby", ItemType::Character);
	Start("Marlow", ItemType::Character);
	RunSeconds(0.3);
	ASSERT_EQ(m_Root.Children().size(), 1u);
	EXPECT_EQ(m_Root.Children().front()->Name(), "Menu_Marlow");
}

TEST_F(MenuModelsTest, SelectingNoArmourRemovesTheOldOne)
{
	Load("Rigby", ItemType::Character);
	const Ref<SceneObject> armour = Load("FlakJacket", ItemType::Armor);
	ASSERT_TRUE(armour);
	EXPECT_EQ(Load("NoArmour", ItemType::Armor), nullptr);
	EXPECT_FALSE(armour);
}

TEST_F(MenuModelsTest, EverySelectableItemHasAModel)
{
	const auto load = [this](const std::string& inName, ItemType inType, PlayerCharacter inCharacter) {
		EXPECT_NE(Load(inName, inType, inCharacter), nullptr) << inName;
	};
	std::vector<PlayerCharacter> characters = PlayerDefs::CharacterList();
	characters.insert(characters.end(), {PlayerCharacter::Bulldozer, PlayerCharacter::Gravebreaker});
	for (const PlayerCharacter character : characters)
	{
		load(NameOf(character), ItemType::Character, character);
		load("BallisticVest", ItemType::Armor, character);
		load("HeavyBallisticVestCop", ItemType::Armor, PlayerCharacter::NoraVance);
	}
	engine::ForEachEnumerator<MaskDefs::MaskID>([&load](MaskDefs::MaskID inMask, std::string_view inName) {
		if (inMask != MaskDefs::MaskID::Error && inMask != MaskDefs::MaskID::None)
		{
			load(std::string(inName), ItemType::Mask, PlayerCharacter::Rigby);
		}
	});
	for (const WeaponDefs::WeaponID weapon : WeaponDefs::GetAllWeaponsBySlot(WeaponDefs::WeaponSlot::Big))
	{
		load(NameOf(weapon), ItemType::PrimaryWeapon, PlayerCharacter::Rigby);
	}
	EXPECT_THAT(m_Log.Complaints(), IsEmpty());
}
