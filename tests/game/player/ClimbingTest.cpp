#include "game/defs/weapons/WeaponID.h"
#include "tests/game/player/FirstPersonScene.h"

#include <gtest/gtest.h>

#include <algorithm>

using engine::KeyCode;

// The banks are full of desks and crates of one metre, and their railings are five centimetres higher. Depending on the
// display, clients run at 27 to 107 frames a second.
TEST(ClimbingTest, DesksAreClimbableButRailingsAreNotAtAnyFrameRate)
{
	FirstPersonScene scene;
	scene.Spawn(WeaponDefs::WeaponID::M16);
	engine::SceneObject& obstacle = engine::SceneObject::Create("Obstacle");
	auto& box = obstacle.AddComponent<engine::BoxCollider>();
	const auto highest = [&](float inHeight, int inPictures) {
		scene.Player->SetPosition({});
		obstacle.SetPosition({0.0f, 0.5f * inHeight, 2.0f});
		box.SetSize({20.0f, inHeight, 1.5f});
		float top = 0.0f;
		scene.Input.Hold(KeyCode::W);
		for (int i = 0; i < 8 * inPictures; ++i)
		{
			if (i % inPictures == 0)
			{
				scene.Input.Press(KeyCode::Space, 0.1);
			}
			engine::Frame::Run(1.0 / inPictures);
			top = std::max(top, scene.Player->Position().Y);
		}
		scene.Input.Release(KeyCode::W);
		return top;
	};
	for (const int pictures : {20, 30, 60, 107})
	{
		EXPECT_GT(highest(1.0f, pictures), 0.95f) << pictures;
		EXPECT_LT(highest(1.05f, pictures), 0.95f) << pictures;
	}
}
