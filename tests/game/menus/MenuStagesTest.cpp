#include "engine/animation/Animator.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Scene.h"
#include "engine/core/Template.h"
#include "engine/maths/Scalar.h"
#include "engine/tween/Tween.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/abilities/AbilityType.h"
#include "game/menus/loadouts/turntable/Menu3DItemsManager.h"
#include "game/menus/loadouts/turntable/Menu3DObjectsManager.h"
#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using engine::Ref;
using engine::SceneObject;
using engine::Vector3;
using ::testing::IsEmpty;

namespace
{

// The 3D stages of the main menu, and a player with a police officer and a heister.
class MenuStagesTest : public ::testing::Test
{
protected:
	MenuStagesTest()
	{
		Add("Heister7", "Marlow", Category::Character, Group::Heister);
		Add("Cop7", "NoraVance", Category::Character, Group::Cop, true);
		Add("M16", "M16", Category::Primary);
		Add("Glock", "Glock", Category::Secondary);
		Add("MaskMarlow", "Marlow", Category::Mask);
		Add("Suit", "NoArmour", Category::Armor);
		Add("FlakJacket", "FlakJacket", Category::Armor);
		for (const char* character : {"Heister7", "Cop7"})
		{
			WritableAccount::Player.LoadoutBuilds.Set(character, Build(character));
		}
		m_Stages = engine::Template::Load("Menu/Stages").Instantiate();
	}
	~MenuStagesTest() override { engine::Scenes::Clear(); }

	static TokenDataPtr Add(const std::string& inCard, const std::string& inItem, Category inCategory,
	                        Group inGroup = Group::Both, bool inIsFemale = false)
	{
		auto item = std::make_shared<CatalogItem>();
		item->ItemId = inCard;
		auto token = std::make_shared<TokenData>();
		token->Token = item;
		token->ItemID = inItem;
		token->Category = inCategory;
		token->Group = inGroup;
		token->IsFemale = inIsFemale;
		WritableAccount::Title.TokensData.Set(inCard, token);
		return token;
	}
	static LoadoutBuildData Build(const std::string& inCharacter)
	{
		LoadoutBuildData build;
		build.Character = inCharacter;
		build.Primary = "M16";
		build.Secondary = "Glock";
		build.Mask = "MaskMarlow";
		build.Armor = "FlakJacket";
		return build;
	}

	Menu3DObjectsManager& Characters() { return *m_Stages->GetComponent<Menu3DObjectsManager>(); }
	Menu3DItemsManager& Items() { return *m_Stages->GetComponent<Menu3DItemsManager>(); }
	void ShowBuild(const std::string& inCharacter, int inPose)
	{
		LoadoutData loadout;
		PfPlayerData::ConvertBuildDataIntoLoadoutData(Build(inCharacter), loadout);
		Characters().CharacterShow(loadout, Characters().LoaodutBuildShow->LocalPosition(), 0.2f, true, inPose);
	}
	SceneObject* Find(const std::string& inPath) const { return m_Stages->Find(inPath); }
	static bool Holds(const SceneObject& inBody, const std::string& inName)
	{
		for (const SceneObject* child : inBody.Children())
		{
			if (child->IsActive() && (child->Name() == inName || Holds(*child, inName)))
			{
				return true;
			}
		}
		return false;
	}
	float Yaw() const { return Find("Turntable")->LocalEuler().Y; }

	LogLines m_Log;
	Ref<SceneObject> m_Stages;
};

} // namespace

TEST_F(MenuStagesTest, BuildIsShownInItsPose)
{
	ShowBuild("Heister7", -1);
	// The second character waits until the first one has loaded, and replaces it.
	ShowBuild("Cop7", 2);
	RunSeconds(1.5);
	ASSERT_EQ(Find("Build")->Children().size(), 1u);
	const SceneObject& body = *Find("Build")->Children().front();
	EXPECT_EQ(body.Name(), "Menu_NoraVance");
	EXPECT_EQ(body.LocalPosition(), Vector3());
	EXPECT_TRUE(Holds(body, "Menu_Mask_Marlow"));
	EXPECT_TRUE(Holds(body, "Menu_M16"));
	// That pose leaves no hand for the pistol.
	EXPECT_FALSE(Holds(body, "Menu_Glock"));
	EXPECT_EQ(body.GetComponent<engine::Animator>()->GetInteger("Menu_idle"), 12);
	EXPECT_EQ(Find("Build")->LocalPosition(), Characters().LoaodutBuildShow->LocalPosition());

	ShowBuild("Heister7", -1);
	RunSeconds(1.5);
	EXPECT_TRUE(Holds(*Find("Build")->Children().front(), "Menu_Glock"));
	EXPECT_THAT(m_Log.Complaints(), IsEmpty());
}

TEST_F(MenuStagesTest, CharacterAppearsInItsPose)
{
	ShowBuild("Heister7", 2);
	const SceneObject* body = nullptr;
	for (int i = 0; i < 60 && (body == nullptr || body->LocalPosition() != Vector3()); ++i)
	{
		RunFrame();
		body = Find("Build")->Children().empty() ? nullptr : Find("Build")->Children().front();
	}
	ASSERT_NE(body, nullptr);
	ASSERT_TRUE(Holds(*body, "Menu_M16"));
	EXPECT_EQ(body->GetComponent<engine::Animator>()->CurrentState(0).NameHash, engine::AnimationHash("Raised"));
}

TEST_F(MenuStagesTest, TurntableRotatesToEitherSide)
{
	Characters().LoadoutEnter();
	RunSeconds(0.2);
	Characters().Click(false); // while the turntable is still moving
	RunSeconds(1.5);
	EXPECT_NEAR(Yaw(), 0.0f, 0.1f);
	Characters().SelectGroupLoadout(1);
	RunSeconds(1.0);
	EXPECT_NEAR(Yaw(), 0.0f, 0.1f);
	Characters().SelectGroupLoadout(0);
	RunSeconds(1.0);
	EXPECT_NEAR(Yaw(), 50.0f, 0.1f);

	Characters().StartDrag(ObjectDragType::Loadouts);
	Characters().Drag(ObjectDragType::Loadouts, -0.9f);
	EXPECT_NEAR(Yaw(), 5.0f, 0.1f);
	Characters().FinishDrag(ObjectDragType::Loadouts);
	RunSeconds(1.0);
	EXPECT_NEAR(engine::DeltaAngle(Yaw(), 0.0f), 0.0f, 0.1f);
	Characters().LoadoutExit();
	RunSeconds(1.5);
	EXPECT_FALSE(Find("Turntable")->IsActive());
}

TEST_F(MenuStagesTest, DraggingAcrossHalfTheScreenShowsACharactersBack)
{
	ShowBuild("Heister7", -1);
	RunSeconds(1.5);
	Characters().StartDrag(ObjectDragType::CharBuild);
	Characters().Drag(ObjectDragType::CharBuild, -1.0f);
	EXPECT_GT(std::abs(engine::DeltaAngle(Find("Build")->LocalEuler().Y, 0.0f)), 120.0f);
}

TEST_F(MenuStagesTest, TurntableArrivesEvenIfABuildWasLeftWhileItLoaded)
{
	ShowBuild("Heister7", -1);
	Characters().CharacterHide(0.0f, Characters().LoaodutBuildHide->LocalPosition());
	Characters().LoadoutEnter();
	Characters().StartDrag(ObjectDragType::Loadouts);
	for (int i = 0; i < 10; ++i)
	{
		RunSeconds(0.05);
		Characters().Drag(ObjectDragType::Loadouts, 0.1f);
	}
	Characters().FinishDrag(ObjectDragType::Loadouts);
	RunSeconds(1.5);
	EXPECT_EQ(Find("Turntable")->LocalPosition(), Characters().LoadoutShow->LocalPosition());
}

TEST_F(MenuStagesTest, LeavingTheProfileWhileItLoadsHidesIt)
{
	Characters().PlayerProfileEnter();
	Characters().PlayerProfileExit();
	RunSeconds(3.0);
	EXPECT_FALSE(Find("Profile")->IsActive());
	Characters().PlayerProfileEnter();
	RunSeconds(3.0);
	EXPECT_EQ(Find("Profile")->LocalPosition(), Characters().MainMenuShow->LocalPosition());
	EXPECT_EQ(Find("Profile/Heister")->Children().size(), 1u);
	EXPECT_EQ(Find("Profile/Cop")->Children().size(), 1u);
}

TEST_F(MenuStagesTest, EveryAbilityHasAModel)
{
	for (const char* ability :
	     {"Heal", "HealSelf", "Bulldozer", "Gravebreaker", "SentryGun", "TripMine", "AmmoDrop", "Jammer"})
	{
		Items().SetPreviewItem(Add(ability, ability, Category::Ability), nullptr, 0, false);
		RunSeconds(0.3);
		ASSERT_EQ(Find("Item")->Children().size(), 1u) << ability;
		EXPECT_EQ(Find("Item")->Children().front()->Name(), std::string("Menu_") + ability);
	}
	EXPECT_THAT(m_Log.Complaints(), IsEmpty());
}

TEST_F(MenuStagesTest, HeavyUnitKeepsItsGunRaised)
{
	Items().SetPreviewItem(Add("Bulldozer", "Bulldozer", Category::Ability), nullptr, 0, false);
	RunSeconds(1.0);
	const auto* animator = Find("Item")->GetComponentInChildren<engine::Animator>();
	ASSERT_NE(animator, nullptr);
	for (int i = 0; i < 30; ++i)
	{
		RunFrame();
		ASSERT_EQ(animator->NextState(0).NameHash, 0) << "it changes its pose again";
	}
}

TEST_F(MenuStagesTest, ArmourPreviewShowsBothSidesOrOnlyTheEditedOne)
{
	const TokenDataPtr vest = PfGameData::FindToken("FlakJacket");
	Items().SetPreviewItem(PfGameData::FindToken("M16"), nullptr, 0, false);
	Items().SetPreviewItem(vest, nullptr, 0, false);
	RunSeconds(1.0);
	EXPECT_EQ(Find("Item")->Children().size(), 2u);
	const SelectedLoadoutItem chosen;
	Items().SetPreviewItem(vest, &chosen, 0, false);
	RunSeconds(1.0);
	ASSERT_EQ(Find("Item")->Children().size(), 1u);
	EXPECT_EQ(Find("Item")->Children().front()->Name(), "Menu_NoraVance");
	EXPECT_FALSE(Items().AllowVerticalDrag);
	EXPECT_THAT(m_Log.Complaints(), IsEmpty());
}
