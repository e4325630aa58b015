#include "engine/core/Scene.h"
#include "engine/core/Template.h"
#include "engine/maths/Scalar.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiRect.h"
#include "game/ai/framework/HumanBrain_Component.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/characters/appearance/OutlineMesh.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/hud/markers/DamageIndicatorHUD.h"
#include "game/hud/markers/GrenadeIndicatorHUD.h"
#include "game/hud/markers/HealthCellHUD.h"
#include "game/hud/markers/IndicatorManagerHUD.h"
#include "game/hud/markers/MarkerExclusionArea.h"
#include "game/hud/markers/PlayerIndicatorHUD.h"
#include "game/hud/markers/ProjectileRegistration.h"
#include "game/hud/markers/TrackedHintHUD.h"
#include "game/hud/markers/TrackedObjectiveHUD.h"
#include "game/hud/status/ElementNamesHUD.h"
#include "game/match/heist/VaultDoor.h"
#include "game/presentation/cameras/CameraProfileManager.h"
#include "game/weapons/bullets/ThrowingKnifeBullet.h"

#include "tests/support/Frames.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>

using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;
using MultiplayerDefs::Side;
using testing::ElementsAre;

// The player is a police officer at the origin, looking north.
class MarkersTest : public testing::Test
{
protected:
	MarkersTest()
	{
		engine::Screen::SetResolution(1024, 576);
		SceneObject& eye = SceneObject::Create("Eye");
		eye.AddComponent<CameraProfileManager>().RegisterCameraType(CameraProfileManagerBase::CameraType::Player,
		                                                            eye.AddComponent<engine::Camera>());
		SceneObject::Create("Anna").AddComponent<PlayerGameData>().SetMultiplayerSide(Side::SideBlue);
		Markers = engine::Template::Load("HUD/Markers").Instantiate();
		RunFrame();
		engine::UiManager::Show(ElementNamesHUD::HUD, true); // as during a round
	}

	static ObjectStatus& MakeBody(float inHealth, float inShield)
	{
		SceneObject& body = SceneObject::Create("Body");
		body.SetPosition({0.0f, 0.0f, 10.0f});
		auto& status = body.AddComponent<ObjectStatusWrapper>();
		status.ResetHP(inHealth);
		status.ResetSP(inShield);
		return status;
	}

	static std::vector<float> Cells(const SceneObject& inMark)
	{
		std::vector<float> fills;
		for (const HealthCellHUD* cell : inMark.GetComponentsInChildren<HealthCellHUD>())
		{
			fills.push_back(std::round(cell->Holder().Find("Fill")->GetComponent<engine::Image>()->FillAmount() * 100));
		}
		return fills;
	}

	engine::Ref<SceneObject> Markers;
};

TEST_F(MarkersTest, OffScreenTargetsAreMarkedAtTheScreenEdge)
{
	// The border is 65 pixels wide.
	const struct
	{
		const char* What;
		Vector3 Point;
		Vector2 Expected;
	} cases[] = {
	    {"in sight", {500, 300, 5}, {500, 300}},
	    {"on the border", {65, 300, 5}, {65, 300}},
	    {"a little over the border", {64, 300, 5}, {65, 300}},
	    {"far to the right", {5000, 288, 5}, {959, 288}},
	    {"behind, and to the right there", {800, 288, -5}, {65, 288}},
	    {"straight behind", {512, 288, -5}, {512, 65}},
	};
	for (const auto& entry : cases)
	{
		const Vector2 place = IndicatorHUDBase::ClampScreenVector(entry.Point);
		EXPECT_NEAR(place.X, entry.Expected.X, 0.01f) << entry.What;
		EXPECT_NEAR(place.Y, entry.Expected.Y, 0.01f) << entry.What;
	}
}

TEST_F(MarkersTest, ObjectiveMarkerStaysBelowTheStatusPanel)
{
	SceneObject& safe = SceneObject::Create("Safe");
	auto& mark = *Markers->Find("Objectives/First")->GetComponent<TrackedObjectiveHUD>();
	mark.SetTarget(&safe, {});
	const auto heightAt = [&](float inHeight) {
		safe.SetPosition({0.0f, inHeight, 10.0f});
		RunFrame();
		return mark.Holder().Position().Y;
	};
	const float middle = heightAt(0.0f);
	EXPECT_FALSE(mark.Holder().Find("Arrow")->IsActive());
	const float top = heightAt(4.5f); // on the screen, but behind the status panel
	EXPECT_TRUE(mark.Holder().Find("Arrow")->IsActive());
	EXPECT_GT(top, middle);
	EXPECT_FLOAT_EQ(heightAt(50.0f), top);
}

TEST_F(MarkersTest, ArrowOfAnObjectiveMarkerCoversNeitherLetterNorDistance)
{
	SceneObject& safe = SceneObject::Create("Safe");
	auto& mark = *Markers->Find("Objectives/First")->GetComponent<TrackedObjectiveHUD>();
	mark.SetTarget(&safe, {});
	mark.SetLetter("A");
	for (int degrees = 0; degrees < 360; degrees += 15)
	{
		const float angle = static_cast<float>(degrees) * engine::DEGREES_TO_RADIANS;
		safe.SetPosition({40.0f * std::cos(angle), 40.0f * std::sin(angle), 10.0f});
		RunFrame();
		const SceneObject& arrow = *mark.Holder().Find("Arrow");
		ASSERT_TRUE(arrow.IsActive()) << degrees;
		for (const engine::Label* text : mark.Holder().GetComponentsInChildren<engine::Label>())
		{
			const engine::Rect place = IndicatorHUDBase::PlaceOnScreen(text->Holder());
			EXPECT_FALSE(place.Contains({arrow.Position().X, arrow.Position().Y})) << text->Text() << " " << degrees;
		}
	}
}

TEST_F(MarkersTest, DistanceOfAnObjectiveBelowTheViewIsAboveItsMarker)
{
	SceneObject& safe = SceneObject::Create("Safe");
	safe.SetPosition({0.0f, -3.5f, 8.0f});
	auto& mark = *Markers->Find("Objectives/First")->GetComponent<TrackedObjectiveHUD>();
	mark.SetTarget(&safe, {});
	RunSeconds(1.0); // it shrinks, but not its text
	EXPECT_LT(mark.Holder().LocalScale().X, 0.6f);
	EXPECT_GE(IndicatorHUDBase::PlaceOnScreen(*mark.Holder().Find("Plate")).Y,
	          IndicatorHUDBase::PlaceOnScreen(mark.Holder()).Top());
}

TEST_F(MarkersTest, OffScreenMarkersAreCompleteInAnEnlargedWindow)
{
	SceneObject& safe = SceneObject::Create("Safe");
	safe.SetPosition({-40.0f, 0.0f, 10.0f});
	auto& mark = *Markers->Find("Objectives/First")->GetComponent<TrackedObjectiveHUD>();
	mark.SetTarget(&safe, {});
	RunFrame();
	engine::Screen::SetResolution(3840, 2160);
	RunSeconds(1.0);
	EXPECT_GE(IndicatorHUDBase::PlaceOnScreen(*mark.Holder().Find("Arrow")).X, 0.0f);
}

TEST_F(MarkersTest, OffScreenObjectivesInOneDirectionDoNotOverlap)
{
	SceneObject& safe = SceneObject::Create("Safe");
	const auto place = [&](const char* inMark) -> TrackedObjectiveHUD& {
		auto& mark = *Markers->Find("Objectives/" + std::string(inMark))->GetComponent<TrackedObjectiveHUD>();
		mark.SetTarget(&safe, {});
		return mark;
	};
	const TrackedObjectiveHUD* marks[] = {&place("First"), &place("Second"), &place("Premium")};
	safe.SetPosition({-50.0f, 50.0f, 10.0f});
	RunFrame();
	const float top = marks[0]->Holder().Position().Y; // just below the player's status
	for (const float height : {50.0f, 20.0f, 5.0f, 0.0f, -1.0f, -5.0f, -50.0f})
	{
		safe.SetPosition({-50.0f, height, 10.0f});
		RunFrame();
		for (int i = 0; i < 3; ++i)
		{
			const Vector3 own = marks[i]->Holder().Position();
			EXPECT_LE(own.Y, top + 0.01f) << height;
			EXPECT_GT(Distance(own, marks[(i + 1) % 3]->Holder().Position()), 90.0f) << height;
		}
	}
}

// Side by side, so that the distances below them stay readable.
TEST_F(MarkersTest, VisibleObjectivesInOneLineAreMarkedSideBySide)
{
	std::vector<const SceneObject*> marks;
	for (const float distance : {10.0f, 20.0f, 30.0f})
	{
		SceneObject& safe = SceneObject::Create("Safe");
		safe.SetPosition({0.0f, 0.0f, distance});
		const char* name = std::array{"First", "Second", "Premium"}[marks.size()];
		auto& mark = *Markers->Find("Objectives/" + std::string(name))->GetComponent<TrackedObjectiveHUD>();
		mark.SetTarget(&safe, {});
		marks.push_back(&mark.Holder());
	}
	RunSeconds(1.0);
	EXPECT_FLOAT_EQ(marks[0]->Position().X, 512.0f) << "the first one stays where it is";
	for (std::size_t i = 0; i < marks.size(); ++i)
	{
		const float way = Distance(marks[i]->Position(), marks[(i + 1) % marks.size()]->Position());
		EXPECT_GT(way, 50.0f);
		EXPECT_LT(way, 130.0f) << "but still near their safes";
	}
}

TEST_F(MarkersTest, NameplatesStackOnlyForVisibleCharacters)
{
	engine::Camera& eyes = *CameraProfileManagerBase::PlayerCamera();
	eyes.SetEnabled(true);
	SceneObject& wall = SceneObject::Create("Wall");
	wall.SetPosition({0.0f, 0.0f, 5.0f});
	wall.AddComponent<engine::BoxCollider>().SetSize({8.0f, 8.0f, 0.2f});
	for (const auto& [side, hasWall] :
	     {std::pair(Side::SideBlue, false), std::pair(Side::SideRed, false), std::pair(Side::SideRed, true)})
	{
		wall.SetActive(hasWall);
		IndicatorManagerHUD& marks = *IndicatorManagerHUD::Instance();
		std::vector<SceneObject*> bodies;
		for (int i = 0; i < 3; ++i)
		{
			ObjectStatus& status = MakeBody(100.0f, 0.0f);
			marks.CreatePlayerIndicator(status.Holder(), "Boris", side, status, 2.1f);
			bodies.push_back(&status.Holder());
		}
		RunSeconds(1.0);
		std::vector<float> heights;
		for (const auto* mark : Markers->GetComponentsInChildren<PlayerIndicatorHUD>())
		{
			heights.push_back(eyes.WorldToViewport(mark->Holder().Position()).Y);
		}
		ASSERT_EQ(heights.size(), 3u);
		std::sort(heights.begin(), heights.end());
		EXPECT_NEAR(heights[0], eyes.WorldToViewport({0.0f, 2.1f, 10.0f}).Y, 0.001f);
		EXPECT_EQ(heights[1] - heights[0] > 0.04f, !hasWall);
		EXPECT_EQ(heights[2] - heights[1] > 0.04f, !hasWall);
		for (SceneObject* body : bodies)
		{
			marks.DestroyIndicator(*body);
			body->Destroy();
		}
	}
}

// The notice of their death would cover higher ones.
TEST_F(MarkersTest, DeadPlayersSeeTheNamesOfNearCharactersBelowTheNotice)
{
	engine::Camera& eyes = *CameraProfileManagerBase::PlayerCamera();
	eyes.SetEnabled(true);
	PlayerGameData& anna = *PlayerGameData::CurrentClient();
	auto& ownStatus = anna.Holder().AddComponent<PlayerStatus>();
	anna.SetPlayerState(ownStatus);
	for (int i = 0; i < 3; ++i)
	{
		ObjectStatus& status = MakeBody(100.0f, 0.0f);
		status.Holder().SetPosition({0.0f, 1.5f, 5.0f});
		IndicatorManagerHUD::Instance()->CreatePlayerIndicator(status.Holder(), "Boris", Side::SideRed, status, 2.1f);
	}
	RunSeconds(0.2);
	ownStatus.ForceDeath(0.0f, DestructionDefs::DamageType::Script, nullptr);
	RunSeconds(1.0);
	std::vector<float> heights; // in viewport coordinates
	for (const auto* mark : Markers->GetComponentsInChildren<PlayerIndicatorHUD>())
	{
		heights.push_back(eyes.WorldToViewport(mark->Holder().Position()).Y);
	}
	ASSERT_EQ(heights.size(), 3u);
	std::sort(heights.begin(), heights.end());
	EXPECT_GT(heights[1] - heights[0], 0.04f);
	EXPECT_GT(heights[2] - heights[1], 0.04f);
	EXPECT_NEAR(heights[2], 0.7f, 0.01f);
}

// Players wait there until the server places them.
TEST_F(MarkersTest, NamesOfCharactersHighAboveTheMapAreOutOfView)
{
	engine::Camera& eyes = *CameraProfileManagerBase::PlayerCamera();
	eyes.SetEnabled(true);
	eyes.Holder().SetPosition({0.0f, 1.6f, 0.0f});
	ObjectStatus& enemy = MakeBody(100.0f, 0.0f);
	enemy.Holder().SetPosition({0.0f, 1000.0f, 10.0f});
	IndicatorManagerHUD::Instance()->CreatePlayerIndicator(enemy.Holder(), "Boris", Side::SideRed, enemy, 2.1f);
	RunSeconds(1.0);
	const auto* mark = Markers->GetComponentInChildren<PlayerIndicatorHUD>();
	EXPECT_GT(eyes.WorldToViewport(mark->Holder().Position()).Y, 1.0f);
}

TEST_F(MarkersTest, ObjectivesAndGrenadesAreMarkedBesideAnEnemy)
{
	engine::Camera& eyes = *CameraProfileManagerBase::PlayerCamera();
	eyes.SetEnabled(true);
	eyes.Holder().SetPosition({0.0f, 1.6f, 0.0f});
	ObjectStatus& enemy = MakeBody(100.0f, 0.0f);
	IndicatorManagerHUD::Instance()->CreatePlayerIndicator(enemy.Holder(), "Boris", Side::SideRed, enemy, 2.1f);
	SceneObject& safe = SceneObject::Create("Safe");
	safe.SetPosition({0.0f, 1.0f, 20.0f});
	auto& objective = *Markers->Find("Objectives/First")->GetComponent<TrackedObjectiveHUD>();
	objective.SetTarget(&safe, {});
	const auto isBeside = [&](const IndicatorHUDBase& inMark) {
		const float edge = 1024.0f * eyes.WorldToViewport({0.3f, 1.0f, 10.0f}).X - 512.0f;
		const engine::Rect place = IndicatorHUDBase::PlaceOnScreen(inMark.Holder());
		return place.X > 512.0f + edge || place.Right() < 512.0f - edge;
	};
	RunSeconds(1.0);
	EXPECT_TRUE(isBeside(objective));
	enemy.Holder().SetPosition({4.0f, 0.0f, 10.0f});
	RunSeconds(1.0);
	EXPECT_FLOAT_EQ(objective.Holder().Position().X, 512.0f);

	objective.SetTarget(nullptr, {});
	enemy.Holder().SetPosition({0.0f, 0.0f, 10.0f});
	RunFrame();
	SceneObject& grenade = SceneObject::Create("Grenade");
	grenade.SetPosition({0.0f, 1.2f, 9.5f}); // just thrown
	IndicatorManagerHUD::Instance()->CreateGrenadeIndicator(grenade, 6.0f, WeaponDefs::WeaponID::FragGrenade);
	RunSeconds(0.1);
	EXPECT_TRUE(isBeside(*Markers->GetComponentInChildren<GrenadeIndicatorHUD>()));
}

TEST_F(MarkersTest, NameplateOfADistantPlayerDoesNotCoverANearerTeammate)
{
	engine::Camera& eyes = *CameraProfileManagerBase::PlayerCamera();
	eyes.SetEnabled(true);
	eyes.Holder().SetPosition({0.0f, 1.6f, 0.0f});
	for (const float distance : {12.0f, 6.0f})
	{
		ObjectStatus& status = MakeBody(100.0f, 0.0f);
		status.Holder().SetPosition({0.0f, 0.0f, distance});
		IndicatorManagerHUD::Instance()->CreatePlayerIndicator(status.Holder(), "Boris", Side::SideBlue, status, 2.1f);
	}
	RunSeconds(1.0);
	std::vector<float> heights; // in viewport coordinates
	for (const auto* mark : Markers->GetComponentsInChildren<PlayerIndicatorHUD>())
	{
		heights.push_back(eyes.WorldToViewport(mark->Holder().Position()).Y);
	}
	ASSERT_EQ(heights.size(), 2u);
	EXPECT_NEAR(heights[1], eyes.WorldToViewport({0.0f, 2.1f, 6.0f}).Y, 0.001f);
	EXPECT_GT(heights[0], heights[1]);
}

TEST_F(MarkersTest, MarkersAvoidANoticeWhileItIsShown)
{
	SceneObject& notice = SceneObject::Create("Notice", Markers->Find("Objectives"));
	engine::UiRect::Get(notice).SetSize({500.0f, 100.0f});
	notice.AddComponent<MarkerExclusionArea>();
	SceneObject& safe = SceneObject::Create("Safe");
	safe.SetPosition({0.0f, 0.0f, 10.0f});
	auto& mark = *Markers->Find("Objectives/First")->GetComponent<TrackedObjectiveHUD>();
	mark.SetTarget(&safe, {});
	RunSeconds(1.0);
	const engine::Rect taken = IndicatorHUDBase::PlaceOnScreen(notice);
	const engine::Rect place = IndicatorHUDBase::PlaceOnScreen(mark.Holder());
	EXPECT_TRUE(place.Y >= taken.Top() || place.Top() <= taken.Y) << place.Y;
	EXPECT_FLOAT_EQ(place.Center().X, 512.0f) << "it moves the shortest way";
	notice.SetActive(false);
	RunSeconds(1.0);
	EXPECT_NEAR(mark.Holder().Position().Y, 288.0f, 0.1f);
}

TEST_F(MarkersTest, GrenadeWarningSlidesSmoothlyAroundAnObjectiveMarker)
{
	SceneObject& safe = SceneObject::Create("Safe");
	safe.SetPosition({-50.0f, 0.0f, 10.0f});
	auto& mark = *Markers->Find("Objectives/First")->GetComponent<TrackedObjectiveHUD>();
	mark.SetTarget(&safe, {});
	SceneObject& knife = SceneObject::Create("Knife");
	IndicatorManagerHUD::Instance()->CreateGrenadeIndicator(knife, 20.0f, WeaponDefs::WeaponID::ThrowingKnife);
	const SceneObject& warning = Markers->GetComponentInChildren<GrenadeIndicatorHUD>()->Holder();
	std::vector<float> heights;
	int covered = 0;
	for (int step = 0; step <= 400; ++step)
	{
		// Past the safe, from high up to far below, and always off-screen.
		knife.SetPosition({-20.0f, 10.0f - 0.05f * static_cast<float>(step), 4.0f});
		RunFrame();
		heights.push_back(warning.Position().Y);
		covered += Distance(warning.Position(), mark.Holder().Position()) < 50.0f ? 1 : 0;
	}
	EXPECT_GT(heights.front(), mark.Holder().Position().Y);
	EXPECT_LT(heights.back(), mark.Holder().Position().Y);
	EXPECT_EQ(covered, 0) << "must never cover the marker";
	for (std::size_t i = 1; i < heights.size(); ++i)
	{
		EXPECT_LT(std::abs(heights[i] - heights[i - 1]), 60.0f) << i;
	}
}

TEST_F(MarkersTest, GrenadeWarningSlidesSmoothlyAroundAMarkerInACorner)
{
	SceneObject& safe = SceneObject::Create("Safe");
	Markers->Find("Objectives/First")->GetComponent<TrackedObjectiveHUD>()->SetTarget(&safe, {});
	SceneObject& knife = SceneObject::Create("Knife");
	IndicatorManagerHUD::Instance()->CreateGrenadeIndicator(knife, 20.0f, WeaponDefs::WeaponID::ThrowingKnife);
	const SceneObject& warning = Markers->GetComponentInChildren<GrenadeIndicatorHUD>()->Holder();
	for (const float height : {-3.5f, -3.0f, -2.5f})
	{
		safe.SetPosition({-14.0f, height, 10.0f});
		Vector3 last;
		for (int step = 0; step <= 1800; ++step)
		{
			// One circle around the player.
			const float angle = 0.0035f * static_cast<float>(step);
			knife.SetPosition({-16.0f * std::cos(angle), -12.0f * std::sin(angle), 6.0f});
			engine::Frame::Run(1.0 / 60.0);
			EXPECT_TRUE(step < 5 || Distance(warning.Position(), last) < 60.0f) << height << " " << step;
			last = warning.Position();
		}
	}
}

TEST_F(MarkersTest, ThrowingKnifeWarningEndsWhenTheKnifeHits)
{
	SceneObject& knife = SceneObject::Create("Knife");
	knife.SetPosition({0.0f, 0.0f, 3.0f});
	auto& bullet = knife.AddComponent<ThrowingKnifeBullet>();
	knife.AddComponent<KnifeRegistrationHUD>();
	const auto* warning = Markers->GetComponentInChildren<GrenadeIndicatorHUD>();
	ASSERT_NE(warning, nullptr);
	const auto* picture = warning->Holder().Find("Root/Picture")->GetComponent<engine::Image>();
	EXPECT_TRUE(picture->Sprite() != nullptr || picture->NeedsSprite())
	    << "without a sprite it would be a white square";
	bullet.FireKnifeHitEvent();
	EXPECT_EQ(Markers->GetComponentInChildren<GrenadeIndicatorHUD>(), nullptr);
}

TEST_F(MarkersTest, ThrowingKnifeWarningIsOnlyForEnemies)
{
	TeamAIManager& sides = *SceneObject::Create("Sides").AddComponent<TeamAIManager_Component>().Instance();
	const auto giveBrain = [&](SceneObject& outBody, TeamAIDefs::Side inSide) {
		BasicBrain* brain = outBody.AddComponent<HumanBrain_Component>().GetBrain();
		sides.ChangeBrainSide(*brain, inSide);
		return brain;
	};
	PlayerGameData& player = *PlayerGameData::CurrentClient();
	BasicBrain* own = giveBrain(player.Holder(), TeamAIDefs::Side::Team1);
	player.SetHumanState(&player.Holder().AddComponent<HumanStatus>());
	BasicBrain* mate = giveBrain(SceneObject::Create("Mate"), TeamAIDefs::Side::Team1);
	BasicBrain* enemy = giveBrain(SceneObject::Create("Enemy"), TeamAIDefs::Side::Team2);

	SceneObject& knife = SceneObject::Create("Knife");
	auto& bullet = knife.AddComponent<ThrowingKnifeBullet>();
	knife.AddComponent<KnifeRegistrationHUD>();
	const auto isWarned = [&](BasicBrain* inThrower) {
		knife.SetActive(false);
		knife.SetActive(true); // as when the pool reuses it
		bullet.SetOwnerBrain(inThrower);
		return Markers->GetComponentInChildren<GrenadeIndicatorHUD>() != nullptr;
	};
	EXPECT_TRUE(isWarned(enemy));
	EXPECT_FALSE(isWarned(mate));
	EXPECT_TRUE(isWarned(enemy));

	// The player's own knife has its owner before it is activated.
	bullet.Deactivate(false);
	knife.SetActive(false);
	bullet.SetOwnerBrain(own);
	bullet.Throw({}, {}, Vector3::Forward());
	EXPECT_EQ(Markers->GetComponentInChildren<GrenadeIndicatorHUD>(), nullptr);
}

TEST_F(MarkersTest, NameplateShowsHealthInCells)
{
	ObjectStatus& status = MakeBody(250.0f, 100.0f);
	IndicatorManagerHUD& marks = *IndicatorManagerHUD::Instance();
	marks.CreatePlayerIndicator(status.Holder(), "<b>Boris", Side::SideRed, status, 2.1f);
	RunSeconds(0.2);
	const auto* mark = Markers->GetComponentInChildren<PlayerIndicatorHUD>();
	ASSERT_NE(mark, nullptr);
	const SceneObject& root = *mark->Holder().Find("Root");
	EXPECT_TRUE(root.IsActive());
	EXPECT_THAT(Cells(mark->Holder()), ElementsAre(100, 100, 100, 100));

	// During character selection, another camera shows the map.
	engine::Camera* eyes = CameraProfileManagerBase::PlayerCamera();
	eyes->SetEnabled(false);
	RunFrame();
	EXPECT_EQ(mark->Holder().LocalScale(), Vector3::Zero());
	eyes->SetEnabled(true);
	RunFrame();
	EXPECT_GT(mark->Holder().LocalScale().X, 0.0f);

	using Damage = DestructionDefs::DamageType;
	status.DoDamage(220.0f, Damage::Script, nullptr); // the shield absorbs 100 of it
	EXPECT_THAT(Cells(mark->Holder()), ElementsAre(100, 56, 0, 0));
	status.SetMaximumHP(350.0f);
	status.SetHPDoDamage(350.0f);
	EXPECT_THAT(Cells(mark->Holder()), ElementsAre(100, 100, 100, 100, 0));

	status.DoDamage(1000.0f, Damage::Script, nullptr);
	EXPECT_FALSE(root.IsActive());
	status.Restart();
	EXPECT_TRUE(root.IsActive());

	marks.DestroyIndicator(status.Holder());
	EXPECT_EQ(Markers->GetComponentInChildren<PlayerIndicatorHUD>(), nullptr);
	// Must not reach the removed marker.
	status.DoDamage(10.0f, Damage::Script, nullptr);
}

TEST_F(MarkersTest, DeadPlayersSeeTheNamesOfAllRenderedCharacters)
{
	CameraProfileManagerBase::PlayerCamera()->SetEnabled(true);
	PlayerGameData& anna = *PlayerGameData::CurrentClient();
	auto& ownStatus = anna.Holder().AddComponent<PlayerStatus>();
	anna.SetPlayerState(ownStatus);
	ObjectStatus& enemy = MakeBody(100.0f, 0.0f);
	IndicatorManagerHUD::Instance()->CreatePlayerIndicator(enemy.Holder(), "Boris", Side::SideRed, enemy, 2.1f);
	RunSeconds(0.2);
	ownStatus.ForceDeath(0.0f, DestructionDefs::DamageType::Script, nullptr);
	const SceneObject& name = Markers->GetComponentInChildren<PlayerIndicatorHUD>()->Holder();
	for (const float distance : {10.0f, 1.2f})
	{
		enemy.Holder().SetPosition({0.0f, 0.0f, distance});
		RunFrame();
		EXPECT_EQ(name.LocalScale().X > 0.0f, distance > OutlineMesh::MIN_SPECTATOR_DISTANCE) << distance;
	}
}

TEST_F(MarkersTest, DamageNumbersReturnToThePool)
{
	const auto count = [&] { return Markers->GetComponentsInChildren<DamageIndicatorHUD>().size(); };
	ObjectStatus& status = MakeBody(100.0f, 0.0f);
	const auto hit = [&] {
		IndicatorManagerHUD::Instance()->CreateDamageIndicator(status.Holder(), {0.0f, 1.0f, 10.0f}, 34.9f,
		                                                       Vector3::Right(), 1.5f);
	};
	hit();
	EXPECT_EQ(Markers->GetComponentInChildren<DamageIndicatorHUD>()->GetComponentInChildren<engine::Label>()->Text(),
	          "34");
	RunSeconds(1.5);
	EXPECT_EQ(count(), 0u);

	// If the HUD is hidden while a number is shown, the number is gone when the HUD returns.
	hit();
	Markers->SetActive(false);
	Markers->SetActive(true);
	EXPECT_EQ(count(), 0u);

	hit();
	status.Holder().Destroy();
	RunSeconds(0.1);
	EXPECT_EQ(count(), 0u);
	// All are back in the pool, and no new ones were created.
	EXPECT_EQ(Markers->GetComponentsInChildren<DamageIndicatorHUD>(true).size(), 12u);
}

TEST_F(MarkersTest, DamageNumbersStayNearTheHitOnALimitedResolution)
{
	// The map's first camera applies the limit after the HUD was created.
	engine::Screen::SetResolution(128, 72);
	ObjectStatus& status = MakeBody(100.0f, 0.0f);
	IndicatorManagerHUD::Instance()->CreateDamageIndicator(status.Holder(), {0.0f, 0.0f, 10.0f}, 34.9f,
	                                                       Vector3::Right(), 1.5f);
	RunSeconds(0.5);
	SceneObject& number = Markers->GetComponentInChildren<DamageIndicatorHUD>()->Holder();
	const Vector2 place = engine::Canvas::Find(number)->WorldToScreen(number.Position());
	EXPECT_LT(place.X - 64.0f, 0.1f * 128.0f);
}

TEST_F(MarkersTest, HintOfABagCarrierNamesTheVan)
{
	PlayerGameData& player = *PlayerGameData::CurrentClient();
	player.SetMultiplayerSide(Side::SideRed);
	auto& drill = SceneObject::Create("Drill").AddComponent<Drill>();
	drill.SetState(Drill::DrillState::Finished);
	auto& hint = *Markers->Find("Objectives/Hint")->GetComponent<TrackedHintHUD>();
	hint.SetTarget(&drill);
	const auto read = [&](bool inHasBag) {
		player.SetIsCarryingBag(inHasBag);
		RunFrame();
		return hint.Holder().Find("Root/Text")->GetComponent<engine::Label>()->Text();
	};
	const std::string usual = read(false);
	EXPECT_THAT(read(true), testing::HasSubstr("VAN"));
	EXPECT_EQ(read(false), usual);
}

TEST_F(MarkersTest, SafeHintIsFullyOnScreenFromItsFirstFrame)
{
	PlayerGameData& player = *PlayerGameData::CurrentClient();
	player.SetMultiplayerSide(Side::SideRed);
	player.SetHumanState(player.Holder().AddComponent<HumanStatus>());
	SceneObject& safe = *engine::Template::Load("Heist/StandardSafe").Instantiate();
	safe.SetPosition({2.0f, 0.0f, 2.0f}); // at the edge of the view
	Drill& drill = *safe.GetComponentInChildren<Drill>();
	auto& hint = *Markers->Find("Objectives/Hint")->GetComponent<TrackedHintHUD>();
	hint.SetTarget(&drill);
	RunFrame();
	SceneObject& root = *hint.Holder().Find("Root");
	ASSERT_FALSE(root.IsActive());

	drill.SetState(Drill::DrillState::Waiting);
	drill.Vault()->OnRangeChange(true);
	RunFrame();
	ASSERT_TRUE(root.IsActive());
	const engine::Rect place = IndicatorHUDBase::PlaceOnScreen(root);
	EXPECT_GE(place.X, 0.0f);
	EXPECT_LE(place.Right(), IndicatorHUDBase::ScreenSize().X);

	// When the player looks down, the hint is near the top of the screen, where the notices are.
	safe.SetPosition({0.0f, 4.0f, 2.0f});
	RunFrame();
	SceneObject& notice = SceneObject::Create("Notice", Markers->Find("Objectives"));
	const engine::Rect alone = IndicatorHUDBase::PlaceOnScreen(root);
	notice.SetPosition(root.Position());
	engine::UiRect::Get(notice).SetSize({500.0f, 40.0f});
	notice.AddComponent<MarkerExclusionArea>();
	RunFrame();
	EXPECT_LE(IndicatorHUDBase::PlaceOnScreen(root).Top(), IndicatorHUDBase::PlaceOnScreen(notice).Y) << alone.Y;
}
