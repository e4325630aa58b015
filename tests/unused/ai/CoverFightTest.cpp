#include "engine/core/Scene.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/Collider.h"
#include "unused/ai/cover/AirCover.h"

using engine::SceneObject;
using engine::Vector3;

TEST(AirCoverTest, ProtectsOnTheSideOfItsWallAndShootsToTheOtherSide)
{
	SceneObject& wall = SceneObject::Create("Wall");
	wall.SetPosition({0.0f, 10.0f, 0.8f});
	wall.AddComponent<engine::BoxCollider>().SetSize({6.0f, 4.0f, 0.2f});
	SceneObject& place = SceneObject::Create("Cover");
	place.SetPosition({0.0f, 10.0f, 0.0f});
	auto& cover = place.AddComponent<AirCover>();
	for (const bool isBehindWall : {true, false})
	{
		CoverData data;
		const Vector3 enemy{0.5f, 10.0f, isBehindWall ? 12.0f : -12.0f};
		Cover::GetBasicInfluence(cover, enemy, &data, 1.0f, 1.0f);
		EXPECT_EQ(data.m_CoveredFlags != 0, isBehindWall);
		EXPECT_EQ(data.m_ShootFlags != 0, !isBehindWall);
	}
	engine::Scenes::Clear();
}
