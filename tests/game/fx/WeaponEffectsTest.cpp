#include "engine/core/ComponentType.h"
#include "engine/render/Light.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "game/fx/weapons/ElectricArc.h"
#include "game/fx/weapons/LineRenderer2.h"
#include "game/weapons/bullets/Bullet.h"

#include "tests/support/Frames.h"
#include "tests/support/TemplateText.h"

#include <gmock/gmock.h>

using engine::SceneObject;
using engine::Vector3;

TEST(LineRenderer2Test, IsARibbonThatLooksAtTheCamera)
{
	SceneObject& object = SceneObject::Create("Line");
	auto& renderer = object.AddComponent<engine::MeshRenderer>();
	auto& line = object.AddComponent<LineRenderer2>();
	line.SetVertexCount(2);
	line.SetPosition(1, {5, 0, 0}, 2.0f); // no longer than two metres
	line.SetWidth(0.2f, 0.2f);
	RunFrame();
	ASSERT_EQ(renderer.Mesh()->Vertices().size(), 4u);
	EXPECT_EQ(renderer.Mesh()->Indices(), (std::vector<std::uint32_t>{0, 1, 2, 2, 1, 3}));
	EXPECT_NEAR(renderer.Mesh()->Vertices()[2].Position.X, 2.0f, 0.001f);
	line.SetVertexCount(1);
	line.SetPosition(0, {1, 0, 0}, 9.0f);
	RunFrame();
	EXPECT_TRUE(renderer.Mesh()->Indices().empty());
}

TEST(ElectricArcTest, ReachesItsTargetAndGoesWhenThatIsTooFar)
{
	for (const auto& [length, points] : {std::pair(1.0f, 30), std::pair(1.99f, 39), std::pair(2.0f, 40)})
	{
		SceneObject& object = SceneObject::Create("Origin");
		engine::Ref<ElectricArc> arc = object.AddComponent<ElectricArc>();
		arc->m_TargetInfo.m_TargetPosition = {0, 0, length};
		arc->m_MaxDistance = 3.0f;
		RunFrame();
		const auto* line = object.GetComponentInChildren<engine::LineRenderer>();
		ASSERT_NE(line, nullptr);
		EXPECT_EQ(line->PositionCount(), points);
		EXPECT_LT(Distance(line->Positions().back(), {0, 0, length}), 0.5f);
		arc->m_TargetInfo.m_TargetPosition = {0, 0, 3.1f};
		RunFrame();
		RunFrame();
		EXPECT_FALSE(arc);
		EXPECT_EQ(object.GetComponentInChildren<engine::LineRenderer>(), nullptr);
	}
}

TEST(ProjectileEffectsTest, ALightFadesAfterTheLastHitOnly)
{
	SceneObject& shot =
	    *MakeTemplate("Shot", R"(<Object name="Shot"><Bullet/><TurnLightAfterHit m_TargetLight="Glow" m_Duration="1"/>
		<Object name="Glow"><Light Intensity="2"/></Object></Object>)")
	         .Instantiate();
	auto* bullet = shot.GetComponent<Bullet>();
	bullet->SetIsPoolManaged(true); // it flies
	const auto* light = shot.GetComponentInChildren<engine::Light>(true);
	bullet->OnBulletHit(*bullet, nullptr, false);
	RunSeconds(0.5);
	EXPECT_NEAR(light->Intensity(), 1.0f, 0.1f);
	bullet->OnBulletHit(*bullet, nullptr, false);
	RunSeconds(0.7);
	EXPECT_TRUE(light->Holder().IsActive()) << "the older fade has no say any more";
	RunSeconds(0.5);
	EXPECT_FALSE(light->Holder().IsActive());
}
