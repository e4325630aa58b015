/*
 * Checks weapon effects by what they hand to the renderers: positions of lines, vertices of ribbon
 * meshes and the state of particle systems. The effects update during frames, so a test changes an
 * object, runs a frame and then reads the result. Some steps leave the frame out to show that a
 * call acts at once.
 */
#include "engine/core/ComponentType.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Mesh.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "unused/fx/weapons/ElectricArc.h"
#include "unused/fx/weapons/LineRenderer2.h"
#include "unused/fx/weapons/MuzzleFlashWithPreWarm.h"
#include "unused/weapons/bullets/PlasmaBolt.h"

#include "tests/support/Frames.h"
#include "tests/support/TemplateText.h"

#include <gmock/gmock.h>

#include <algorithm>

using engine::SceneObject;
using engine::Vector3;

TEST(LineRenderer2Test, RibbonFacesTheCamera)
{
	SceneObject& object = SceneObject::Create("Line");
	auto& renderer = object.AddComponent<engine::MeshRenderer>();
	auto& line = object.AddComponent<LineRenderer2>();
	line.SetVertexCount(2);
	line.SetPosition(1, {5, 0, 0}, 2.0f); // no longer than two metres
	line.SetWidth(0.2f, 0.2f);
	RunFrame();
	// Each point of the line becomes two vertices, one on either side, and the stretch between two
	// points is drawn as two triangles.
	ASSERT_EQ(renderer.Mesh()->Vertices().size(), 4u);
	EXPECT_EQ(renderer.Mesh()->Indices(), (std::vector<std::uint32_t>{0, 1, 2, 2, 1, 3}));
	EXPECT_NEAR(renderer.Mesh()->Vertices()[2].Position.X, 2.0f, 0.001f);
	// A single point has no stretch to draw, so the triangles of the earlier line must disappear.
	line.SetVertexCount(1);
	line.SetPosition(0, {1, 0, 0}, 9.0f);
	RunFrame();
	EXPECT_TRUE(renderer.Mesh()->Indices().empty());
}

TEST(ElectricArcTest, ReachesItsTargetAndEndsBeyondTheMaximumDistance)
{
	// The number of points grows with the length and is rounded down: 1.99 m gives 39, not 40.
	for (const auto& [length, points] : {std::pair(1.0f, 30), std::pair(1.99f, 39), std::pair(2.0f, 40)})
	{
		SceneObject& object = SceneObject::Create("Origin");
		// The reference turns false once the component is destroyed, which is checked below.
		engine::Ref<ElectricArc> arc = object.AddComponent<ElectricArc>();
		arc->m_TargetInfo.m_TargetPosition = {0, 0, length};
		arc->m_MaxDistance = 3.0f;
		RunFrame();
		const auto* line = object.GetComponentInChildren<engine::LineRenderer>();
		ASSERT_NE(line, nullptr);
		EXPECT_EQ(line->PositionCount(), points);
		// The end may stray from the target, but by less than half a metre.
		EXPECT_LT(Distance(line->Positions().back(), {0, 0, length}), 0.5f);
		// Just beyond the maximum of 3 m, the arc has to remove itself together with its line, so
		// the line pointer must not be used after this.
		arc->m_TargetInfo.m_TargetPosition = {0, 0, 3.1f};
		RunFrame();
		RunFrame();
		EXPECT_FALSE(arc);
		EXPECT_EQ(object.GetComponentInChildren<engine::LineRenderer>(), nullptr);
	}
}

TEST(LineRenderer2Test, UsesThePointsOfItsTemplate)
{
	const SceneObject& ribbon =
	    *MakeTemplate("Ribbon",
	                  R"(<Object name="Ribbon"><MeshRenderer/><LineRenderer2 m_StartWidth="0.2" m_EndWidth="0.2"/>
		<LineRenderer2Initializer><m_Positions><Item>0 1 2</Item><Item>0 1 300</Item></m_Positions></LineRenderer2Initializer></Object>)")
	         .Instantiate();
	RunFrame();
	const std::vector<engine::MeshVertex>& vertices = ribbon.GetComponent<engine::MeshRenderer>()->Mesh()->Vertices();
	ASSERT_EQ(vertices.size(), 4u);
	// The ribbon is widened sideways only, so the first and last vertices keep the z of their
	// points, 2 and 300.
	EXPECT_NEAR(vertices[0].Position.Z, 2.0f, 0.001f);
	EXPECT_NEAR(vertices[3].Position.Z, 300.0f, 0.001f);
}

TEST(LineRendererUpdaterTest, FollowsItsObjectsOnceOrConstantly)
{
	for (const bool isConstant : {true, false})
	{
		const std::string value = isConstant ? "true" : "false";
		SceneObject& wire =
		    *MakeTemplate("Wire" + value,
		                  R"(<Object name="Wire"><LineRenderer/><LineRendererUpdater m_ConstantUpdate=")" + value +
		                      R"("><m_PointList><Item>A</Item><Item>B</Item></m_PointList></LineRendererUpdater>
			<Object name="A"/><Object name="B" position="0 0 3"/></Object>)")
		         .Instantiate();
		RunFrame();
		const auto& line = *wire.GetComponent<engine::LineRenderer>();
		EXPECT_THAT(line.Positions(), testing::ElementsAre(Vector3(), Vector3(0.0f, 0.0f, 3.0f)));
		// Only the constant updater follows this move; the other keeps the position from its first
		// frame.
		wire.Find("B")->SetPosition({0.0f, 5.0f, 0.0f});
		RunFrame();
		EXPECT_EQ(line.Positions()[1].Y, isConstant ? 5.0f : 0.0f);
		// Losing an object from the list must not shorten the line or make the updater fail.
		wire.Find("A")->Destroy();
		RunFrame();
		EXPECT_EQ(line.PositionCount(), 2);
	}
}

TEST(PlasmaBoltTest, FollowsItsPathWithGrowingDeviation)
{
	SceneObject& beam =
	    *MakeTemplate(
	         "Beam",
	         R"(<Object name="Beam"><MeshRenderer/><LineRenderer2/><PlasmaBolt m_Zigs="100" m_Scale="0.5"/></Object>)")
	         .Instantiate();
	auto& bolt = *beam.GetComponent<PlasmaBolt>();
	// A bolt must cope with an update before it has been given a path.
	bolt.UpdateInternal(100.0f); // without a path
	// Round a corner.
	bolt.SetTransitionPoints({{0.0f, {}}, {0.5f, {0.0f, 0.0f, 10.0f}}, {1.0f, {10.0f, 0.0f, 10.0f}}});
	// The middle between the two vertices of a point lies on the centre line, so the ribbon's
	// width does not count.
	const auto pointAt = [&](std::size_t inPoint) {
		const std::vector<engine::MeshVertex>& vertices = beam.GetComponent<engine::MeshRenderer>()->Mesh()->Vertices();
		return Lerp(vertices.at(2 * inPoint).Position, vertices.at(2 * inPoint + 1).Position, 0.5f);
	};
	float farthest[2] = {}; // largest distance in the first and last tenth
	// The deviation varies, so the largest one over 60 frames is compared instead of a single
	// sample.
	for (int frame = 0; frame < 60; ++frame)
	{
		bolt.UpdateInternal(100.0f);
		RunFrame();
		for (std::size_t i = 0; i < 10; ++i)
		{
			// The path is 20 m long and has 100 points, so they are 0.2 m apart. Point 90 is 18 m
			// along, which is x = 8 on the second leg.
			const float along = static_cast<float>(i) * 0.2f;
			farthest[0] = std::max(farthest[0], Distance(pointAt(i), {0.0f, 0.0f, along}));
			farthest[1] = std::max(farthest[1], Distance(pointAt(90 + i), {8.0f + along, 0.0f, 10.0f}));
		}
	}
	EXPECT_LT(farthest[0], 0.09f);
	// The lower limit shows that the bolt does stray near its end, and the upper one that it stays
	// near the path.
	EXPECT_GT(farthest[1], 0.05f);
	EXPECT_LT(farthest[1], 0.9f);
	// A ray of 4 m ends on the first leg, so the last point must be 4 m from the origin.
	bolt.UpdateInternal(4.0f);
	RunFrame();
	EXPECT_NEAR(pointAt(99).Length(), 4.0f, 0.01f) << "not beyond the end of the ray";
}

// The muzzle of charged guns.
TEST(MuzzleFlashTest, ChargingSparksPlayOnlyWhileCharging)
{
	SceneObject& muzzle = *engine::Template::Load("Weapons/Base/ChargedMuzzle").Instantiate();
	auto& flash = *muzzle.GetComponent<MuzzleFlashWithPreWarm>();
	const auto& sparks = *muzzle.Find("Charge")->GetComponent<engine::ParticleSystem>();
	RunFrame();
	EXPECT_FALSE(sparks.IsPlaying());
	flash.StartPreWarm();
	RunFrame();
	EXPECT_TRUE(sparks.IsPlaying());
	flash.StopPreWarm();
	// Stopping works at once, without a frame in between.
	EXPECT_FALSE(sparks.IsPlaying());
	flash.StartPreWarm();
	// The object is switched off without StopPreWarm, so the component has to forget the charging
	// by itself.
	muzzle.SetActive(false);
	muzzle.SetActive(true);
	RunFrame();
	EXPECT_FALSE(sparks.IsPlaying()) << "put away while charging";
}
