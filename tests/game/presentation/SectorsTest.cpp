#include "engine/core/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "game/presentation/quality/LODManagerComponent.h"
#include "game/presentation/sectors/PortalOpeners.h"
#include "game/presentation/sectors/Sector.h"
#include "game/presentation/sectors/SectorGraph.h"
#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"
#include "tests/support/TemplateText.h"

#include <gtest/gtest.h>

using namespace engine;
using LODDefs::LOD;

namespace
{

// Three rooms of ten metres in a row with a door between each two. The second door is shut while the viewer is in none
// of the rooms that name it.
constexpr const char* ROOMS = R"(
<Object name="Level">
	<Object name="A" layer="31" position="5 0 0"><BoxCollider Size="10 10 10" IsTrigger="true"/>
		<Sector_Wrapper m_LayerMask="-2147483648">
			<m_Neighbours><Item m_Portal="/Door1" m_Sector="/B"/></m_Neighbours>
			<m_MeshRenderers>
				<Item><m_MeshRenderers><Item>Wall</Item></m_MeshRenderers><m_SharedMeshRenderers><Item>/Shared</Item></m_SharedMeshRenderers>
					<m_ExclusiveMeshRenderers><Item>Inside</Item></m_ExclusiveMeshRenderers></Item>
				<Item><m_MeshRenderers><Item>Coarse</Item></m_MeshRenderers></Item><Item/>
				<Item><m_MeshRenderers><Item>Fine</Item></m_MeshRenderers></Item>
			</m_MeshRenderers>
		</Sector_Wrapper>
		<Object name="Wall"><MeshRenderer/></Object><Object name="Inside"><MeshRenderer/></Object>
		<Object name="Coarse"><MeshRenderer/></Object><Object name="Fine"><MeshRenderer/></Object>
	</Object>
	<Object name="B" layer="31" position="15 0 0"><BoxCollider Size="10 10 10" IsTrigger="true"/>
		<Sector_Wrapper m_LayerMask="-2147483648" m_UseOcclusionCulling="true">
			<m_Neighbours><Item m_Portal="/Door1" m_Sector="/A"/><Item m_Portal="/Door2" m_Sector="/C"/></m_Neighbours>
			<m_MeshRenderers><Item><m_MeshRenderers><Item>Wall</Item></m_MeshRenderers><m_SharedMeshRenderers><Item>/Shared</Item></m_SharedMeshRenderers></Item></m_MeshRenderers>
			<m_Lights><Item><m_Objects><Item>Lamp</Item></m_Objects></Item></m_Lights>
		</Sector_Wrapper>
		<Object name="Wall"><MeshRenderer/></Object><Object name="Lamp"><Light/></Object>
	</Object>
	<Object name="C" layer="31" position="25 0 0"><BoxCollider Size="10 10 10" IsTrigger="true"/>
		<Sector_Wrapper m_LayerMask="-2147483648">
			<m_Neighbours><Item m_Portal="/Door2" m_Sector="/B"/></m_Neighbours>
			<m_MeshRenderers><Item><m_MeshRenderers><Item>Wall</Item></m_MeshRenderers></Item></m_MeshRenderers>
		</Sector_Wrapper>
		<Object name="Wall"><MeshRenderer/></Object>
	</Object>
	<Object name="Shared"><MeshRenderer/></Object>
	<Object name="Door1" layer="31" position="10 0 0"><Portal_Wrapper m_LayerMask="-2147483648"/></Object>
	<Object name="Door2" layer="31" position="20 0 0"><Portal_Wrapper m_LayerMask="-2147483648" m_OpenNeighborSectorsWhenInside="true">
		<m_NeighborSectors><Item>/B</Item><Item>/C</Item></m_NeighborSectors></Portal_Wrapper></Object>
</Object>)";

class SectorsTest : public testing::Test
{
protected:
	void SetUp() override
	{
		m_Level = MakeTemplate("Rooms", ROOMS).Instantiate();
		SceneObject& viewer = SceneObject::Create("Viewer");
		viewer.SetLayer(Physics::SectorSystem);
		auto& body = viewer.AddComponent<RigidBody>();
		body.SetKinematic(true);
		auto& probe = viewer.AddComponent<SphereCollider>();
		probe.SetTrigger(true);
		probe.SetRadius(0.3f);
		m_Viewer = &viewer;
		Go(-100.0f);
	}
	void TearDown() override { Scenes::Clear(); }

	void Go(float inX)
	{
		m_Viewer->SetPosition({inX, 0.0f, 0.0f});
		RunSeconds(0.2);
	}
	Portal& Door(const char* inName) const { return *FindObject(inName)->GetComponent<Portal>(); }

	// Returns the enabled renderers, each with the name of its room.
	std::string Seen() const
	{
		std::string names;
		for (const auto* renderer : m_Level->GetComponentsInChildren<MeshRenderer>(true))
		{
			if (renderer->IsEnabled())
			{
				const SceneObject& object = renderer->Holder();
				names += (object.Parent() != m_Level.Get() ? object.Parent()->Name() : "") + object.Name() + " ";
			}
		}
		return names;
	}

	Ref<SceneObject> m_Level;
	Ref<SceneObject> m_Viewer;
};

} // namespace

TEST_F(SectorsTest, RoomsBehindOpenDoorsAreVisible)
{
	EXPECT_EQ(Seen(), "");
	Go(5.0f);
	EXPECT_EQ(Seen(), "AWall AInside AFine Shared ");
	Door("Door1").Open();
	EXPECT_EQ(Seen(), "AWall AInside AFine BWall Shared ");
	EXPECT_TRUE(FindObject("Lamp")->IsActive());
	EXPECT_TRUE(SectorGraph::WantUseOcclusionCulling.Value());
	// A second opener holds it open.
	Door("Door1").Open();
	Door("Door1").Close();
	EXPECT_EQ(Seen(), "AWall AInside AFine BWall Shared ");
	Door("Door1").Close();
	EXPECT_EQ(Seen(), "AWall AInside AFine Shared ");
	EXPECT_FALSE(SectorGraph::WantUseOcclusionCulling.Value());

	// In a doorway, both sides are visible although the door is shut.
	Go(20.0f);
	EXPECT_EQ(Seen(), "BWall CWall Shared ");
	Go(-100.0f);
	EXPECT_EQ(Seen(), "");
}

TEST_F(SectorsTest, SomeRoomIsAlwaysVisibleWhileWalkingThroughTheLevel)
{
	for (float x = 5.0f; x < 25.0f; x += 0.37f)
	{
		m_Viewer->SetPosition({x, 0.0f, 0.0f});
		RunFrame();
		EXPECT_NE(Seen(), "") << x;
	}
}

TEST_F(SectorsTest, ContentChangesWithTheQuality)
{
	auto& quality = SceneObject::Create("Quality").AddComponent<LodManager_Wrapper>();
	Go(5.0f);
	quality.SetCurrentModelLOD(LOD::Low);
	EXPECT_EQ(Seen(), "AWall AInside ACoarse Shared ");
	quality.SetCurrentModelLOD(LOD::High);
	EXPECT_EQ(Seen(), "AWall AInside AFine Shared ");
	Go(-100.0f);
	EXPECT_EQ(Seen(), "");
}

TEST_F(SectorsTest, DestroyedRoomsAreRemoved)
{
	Door("Door1").Open();
	Door("Door2").Open();
	Go(25.0f);
	EXPECT_EQ(Seen(), "AWall AFine BWall CWall Shared ");
	FindObject("B")->Destroy();
	RunFrame();
	EXPECT_EQ(Seen(), "CWall ");
	FindObject("C")->Destroy();
	Go(5.0f);
	EXPECT_EQ(Seen(), "AWall AInside AFine Shared ");
}

TEST(PortalTest, GroupedPortalIsClosedOutsideAllItsSectors)
{
	// An open portal that two sectors close while the viewer is outside them.
	auto& door = SceneObject::Create("Door").AddComponent<Portal_Wrapper>();
	door.Open();
	door.GroupClose();
	door.GroupClose();
	EXPECT_FALSE(door.InOpened());
	door.GroupOpen(); // the viewer enters the first sector
	EXPECT_TRUE(door.InOpened());
	door.GroupOpen(); // and the second one as well
	door.GroupClose();
	EXPECT_TRUE(door.InOpened());
	door.GroupClose();
	EXPECT_FALSE(door.InOpened());
	Scenes::Clear();
}

TEST(SharedObjectTest, SurplusReleaseIsLoggedAndHarmless)
{
	auto& renderer = SceneObject::Create("Thing").AddComponent<MeshRenderer>();
	const auto shared = SharedRendererManager::GetSharedRendererFor(renderer);
	EXPECT_EQ(SharedRendererManager::GetSharedRendererFor(renderer), shared);
	LogLines log;
	shared->RemRefCount();
	EXPECT_TRUE(log.Has("Invalid RefCounts!"));
	EXPECT_FALSE(renderer.IsEnabled());
	shared->AddRefCount();
	EXPECT_TRUE(renderer.IsEnabled());
	SharedRendererManager::RemoveSharedRenderer(shared);
	Scenes::Clear();
}
