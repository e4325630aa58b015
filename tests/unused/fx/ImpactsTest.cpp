/*
 * Checks decals by the mesh they produce. The first test goes through DecalManager, with a kind of
 * decal from a template and a wall to hit, and looks at the bounds of the resulting mesh. The
 * second skips the manager and projects one decal directly onto a corner, to examine single
 * vertices.
 */
#include "engine/audio/AudioClip.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "game/core/pools/PooledSceneObject.h"
#include "game/fx/impacts/DecalSystemManager.h"
#include "game/fx/impacts/SoundParticleManager.h"
#include "unused/fx/impacts/DecalManager.h"
#include "unused/fx/impacts/DecalMesh.h"

#include "tests/support/Frames.h"
#include "tests/support/TemplateText.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>

using engine::Vector3;
using ImpactSurface = SoundParticleTable::Material;

TEST(DecalManagerTest, DecalsAreProjectedOntoTheSurface)
{
	MakeTemplate("Marks", R"(<Object name="Marks"><DecalSet/><MeshRenderer/></Object>)");
	engine::SceneObject& wall = engine::SceneObject::Create("Wall");
	auto& collider = wall.AddComponent<engine::MeshCollider>();
	auto mesh = std::make_shared<engine::CollisionMesh>();
	// A square of four metres that faces -z.
	mesh->Vertices = {{-2, -2, 0}, {-2, 2, 0}, {2, 2, 0}, {2, -2, 0}};
	mesh->Triangles = {0, 1, 2, 0, 2, 3};
	collider.SetMesh(mesh);
	engine::SceneObject& kind = *MakeTemplate("Kind", R"(<Object name="Kind">
		<DecalItem m_DecalTemplate="Marks"><m_Settings m_MaxDecals="2"/></DecalItem></Object>)")
	                                 .Instantiate();
	// Hits the wall at the given x on its front, and tells whether a decal was made. No frame runs
	// before the bounds are read, so the mesh has to be up to date when CreateDecal returns.
	const auto hit = [&](float inX) {
		DestructionDefs::RaycastHit where({inX, 0, 0}, {0, 0, -1}, 1.0f, &wall);
		where.collider = collider;
		return DecalManager::CreateDecal(DecalManager::DecalType::Blood, where, {0, 0, -1}, 1.0f);
	};
	const auto bounds = [] {
		return engine::FindObject("Marks")->GetComponent<engine::MeshRenderer>()->Mesh()->Bounds();
	};
	EXPECT_TRUE(hit(-1.5f));
	// 20 cm large, randomly rotated, and a centimetre off the wall.
	EXPECT_NEAR(bounds().Center.X, -1.5f, 0.01f);
	// Half of 20 cm is 0.1 without rotation and about 0.1414 at 45 degrees, which gives the limits
	// with a small margin.
	EXPECT_GE(bounds().HalfExtents.X, 0.099f);
	EXPECT_LE(bounds().HalfExtents.X, 0.142f);
	EXPECT_NEAR(bounds().Center.Z, -0.01f, 0.001f);
	EXPECT_FALSE(hit(-1.0f)) << "there is another decal close by";
	EXPECT_TRUE(hit(0.0f));
	EXPECT_TRUE(hit(1.5f));
	// At most two decals are kept, so the third replaces the one at -1.5. The leftmost is now at 0
	// and reaches no further than -0.142.
	EXPECT_GT(bounds().Min().X, -0.2f) << "the oldest decal was reused";
	// Switching the kind off and on discards its decals; otherwise the one at 0 would prevent the
	// next hit there.
	kind.SetActive(false);
	RunFrame();
	kind.SetActive(true);
	EXPECT_TRUE(hit(0.0f)) << "no other decal is close by";
}

TEST(DecalManagerTest, DecalWrapsAroundAnEdgeWithoutAGap)
{
	engine::SceneObject& object = engine::SceneObject::Create("Marks");
	auto& renderer = object.AddComponent<engine::MeshRenderer>();
	DecalsMesh marks(object.AddComponent<DecalSet>());
	// Two walls that meet in x = 0, seen from outside.
	DecalSurface corner;
	// The third and fourth vertices lie on the edge, and both walls use them.
	corner.Vertices = {{-1, -1, 1}, {-1, 1, 1}, {0, 1, 0}, {0, -1, 0}, {1, 1, 1}, {1, -1, 1}};
	corner.Triangles = {0, 1, 2, 0, 2, 3, 3, 2, 4, 3, 4, 5};
	DecalProjector projector;
	projector.Position = {0, 0, -0.5f};
	projector.Rotation = engine::Quaternion::FromAxis(-90.0f, Vector3::Right());
	projector.Scale = {0.5f, 2.0f, 0.5f};
	marks.Add(projector, corner);
	marks.Update();
	const std::vector<engine::MeshVertex>& vertices = renderer.Mesh()->Vertices();
	// Looks for a vertex at the same place whose normal leans the other way in x, so it belongs to
	// the other wall.
	const auto meetsTheOtherSide = [&vertices](const engine::MeshVertex& inVertex) {
		return std::any_of(vertices.begin(), vertices.end(), [&inVertex](const engine::MeshVertex& inOther) {
			return Distance(inOther.Position, inVertex.Position) < 1e-4f && inOther.Normal.X * inVertex.Normal.X < 0.0f;
		});
	};
	int onEdge = 0;
	for (const engine::MeshVertex& vertex : vertices)
	{
		// The walls follow z = |x| and are seen from -z, so the decal must have a smaller z to lie
		// in front of them.
		EXPECT_LT(vertex.Position.Z, std::abs(vertex.Position.X)) << "above the surface";
		if (std::abs(vertex.Position.X) < 0.02f)
		{
			++onEdge;
			EXPECT_TRUE(meetsTheOtherSide(vertex));
		}
	}
	// Each wall contributes at least two vertices at the edge.
	EXPECT_GE(onEdge, 4);
}
