#include "engine/net/Hitbox.h"

#include "engine/core/SceneObject.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(HitboxHistory, RayHitsTheHitboxesOfTheShootersFrame)
{
	SceneObject& root = SceneObject::Create("Body");
	SceneObject& head = SceneObject::Create("Head", &root);
	head.SetLocalPosition({0.0f, 1.7f, 0.0f});
	Hitbox& box = head.AddComponent<Hitbox>();
	box.Set(Hitbox::BodyPart::Head, {0.0f, 0.1f, 0.0f}, {0.2f, 0.3f, 0.4f});
	HitboxBody& body = root.AddComponent<HitboxBody>();
	body.SetHitboxes({&box});
	// One metre to the right per frame, and turned in frame 150.
	for (int frame = 100; frame < 200; ++frame)
	{
		root.SetPose({static_cast<float>(frame), 0.0f, 0.0f},
		             Quaternion::FromEuler(0.0f, frame == 150 ? 90.0f : 0.0f, 0.0f));
		HitboxHistory::Record(frame);
	}
	const auto shoot = [](float inX, double inFrame) {
		return HitboxHistory::CastRay({inX, 1.8f, -10.0f}, {0.0f, 0.0f, 2.0f}, inFrame);
	};

	const std::vector<HitboxHit> hits = shoot(160.0f, 160);
	ASSERT_EQ(hits.size(), 1u);
	EXPECT_EQ(hits[0].Body, &body);
	EXPECT_EQ(hits[0].Box, &box);
	EXPECT_NEAR(hits[0].Distance, 9.8f, 1e-4f);
	EXPECT_NEAR(shoot(150.0f, 150).at(0).Distance, 9.9f, 1e-4f) << "seen from its narrow side";
	EXPECT_TRUE(shoot(160.0f, 161).empty());
	for (const double offset : {-0.4, 0.4})
	{
		EXPECT_EQ(shoot(160.0f + static_cast<float>(offset), 160 + offset).size(), 1u) << "between two frames";
		EXPECT_TRUE(shoot(160.0f, 160 + offset).empty());
	}
	EXPECT_TRUE(HitboxHistory::CastRay({160.0f, 1.8f, 10.0f}, {0.0f, 0.0f, 1.0f}, 160).empty()) << "behind the shooter";

	// Frames no longer or not yet recorded: the nearest one counts.
	EXPECT_EQ(shoot(140.0f, 0).size(), 1u);
	EXPECT_EQ(shoot(199.0f, 100000).size(), 1u);

	// Scaled by 1.5 from the ground up.
	body.SetScale(1.5f);
	HitboxHistory::Record(200);
	const auto shootAt = [](float inHeight) {
		return HitboxHistory::CastRay({199.0f, inHeight, -10.0f}, {0.0f, 0.0f, 1.0f}, 200).size();
	};
	EXPECT_EQ(shootAt(1.8f), 0u);
	EXPECT_EQ(shootAt(2.7f), 1u);

	body.SetEnabled(false);
	EXPECT_TRUE(shoot(160.0f, 160).empty());
}
