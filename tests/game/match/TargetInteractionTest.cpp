#include "game/match/interaction/TargetInteraction.h"
#include "engine/core/ComponentType.h"
#include "game/match/interaction/ITargetedObject.h"

#include "tests/game/match/HeistScene.h"

namespace
{

// Can be used by any character that is near and faces it.
class Lever final : public engine::Component, public ITargetedObject
{
public:
	float TargetProgressTime() const override { return 0.0f; }
	void SetTargetProgressTime(float) override {}
	bool GetActualStateByTarget(const HumanGameData&, bool inIsInRange) const override { return inIsInRange; }
	float GetRequiredTime() const override { return 5.0f; }
	void OnTargetUsed(HumanGameData&) override {}
	void OnTargetStartedUsing(const std::string&) override {}
	void OnTargetStoppedUsing() override {}
	TargetKind GeTargetKind(const HumanGameData&) const override { return TargetKind::Loot; }
};
const engine::Registration<Lever> LEVER_REGISTRATION("Lever");

struct Stand
{
	const char* Name;
	float Height; // of the lever, above the character's feet
	float Distance;
	float Yaw; // degrees that the character looks past the lever
	bool IsUsing;

	friend void PrintTo(const Stand& inStand, std::ostream* outText) { *outText << inStand.Name; }
};

void SetUpLever(float inHeight)
{
	engine::SceneObject& lever = engine::SceneObject::Create("Lever");
	lever.SetPosition({0.0f, inHeight, 0.0f});
	lever.AddComponent<Lever>();
	lever.AddComponent<TargetInteraction>();
}

class TargetInteractionTest : public HeistScene, public testing::WithParamInterface<Stand>
{
};

} // namespace

TEST_P(TargetInteractionTest, NeedsACharacterNearbyThatFacesIt)
{
	SetUpLever(GetParam().Height);
	Run(0.1);
	Human human = AddHuman("Robin", MultiplayerDefs::Side::SideRed);
	human.GoTo({}, GetParam().Distance);
	human.Body->SetEuler({0.0f, GetParam().Yaw, 0.0f});
	Run(0.1);
	EXPECT_EQ(human.Data->IsUsingTarget(), GetParam().IsUsing);
}

TEST_F(HeistScene, SmallPositionCorrectionDoesNotInterruptAnInteraction)
{
	SetUpLever(0.98f);
	Run(0.1);
	Human human = AddHuman("Robin", MultiplayerDefs::Side::SideRed);
	for (const auto& [distance, isUsing] :
	     {std::pair(0.98f, true), std::pair(1.1f, true), std::pair(1.3f, false), std::pair(1.1f, false)})
	{
		human.GoTo({}, distance);
		Run(0.1);
		EXPECT_EQ(human.Data->IsUsingTarget(), isUsing) << distance;
	}
}

TEST_F(HeistScene, BotRunningPastALeverDoesNotUseIt)
{
	SetUpLever(0.98f);
	Run(0.1);
	Human human = AddHuman("Robin", MultiplayerDefs::Side::SideRed);
	for (float distance = 1.95f; distance > 0.3f; distance -= 0.1f)
	{
		human.GoTo({}, distance);
		RunFrames(1.0 / 30.0, 1e6);
		EXPECT_FALSE(human.Data->IsUsingTarget()) << distance;
	}
	human.GoTo({}, 0.95f);
	Run(0.1);
	EXPECT_TRUE(human.Data->IsUsingTarget()) << "the character has stopped";
}

INSTANTIATE_TEST_SUITE_P(Stands, TargetInteractionTest,
                         ::testing::Values(Stand{"Before", 0.98f, 0.95f, 0.0f, true},
                                           Stand{"AMetreAbove", 1.0f, 0.95f, 0.0f, false},
                                           Stand{"AMetreAway", 0.98f, 1.0f, 0.0f, false},
                                           Stand{"LooksOverIt", 0.8f, 0.9f, 0.0f, false},
                                           Stand{"LooksALittlePast", 0.98f, 0.95f, 5.0f, true},
                                           Stand{"LooksPast", 0.98f, 0.95f, 15.0f, false}),
                         [](const auto& inInfo) { return inInfo.param.Name; });
