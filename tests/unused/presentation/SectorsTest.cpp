/*
 * Checks parts of the sector system on small object trees: a group that opens and closes several
 * portals, references that a template resolves by name, and a physics solver that outlives its
 * parent for a few frames. The portals' state depends on how many users hold them open, so the
 * order of opening and closing matters.
 */
#include "engine/core/Scene.h"
#include "engine/render/Camera.h"
#include "game/presentation/sectors/PortalOpeners.h"
#include "game/presentation/sectors/SectorGraph.h"
#include "unused/presentation/sectors/EnginePhysicsSolver.h"
#include "unused/presentation/sectors/PortalGroup.h"
#include "unused/presentation/sectors/SectorMarkers.h"

#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"
#include "tests/support/TemplateText.h"

#include <gtest/gtest.h>

#include <stdexcept>

using namespace engine;

TEST(PortalTest, GroupOpensAndClosesItsPortalsTogether)
{
	SceneObject& gate = *MakeTemplate("Gate", R"(<Object name="Gate">
		<PortalGroup_Wrapper><m_Portals><Item>Left</Item><Item>Right</Item></m_Portals></PortalGroup_Wrapper>
		<Object name="Left"><Portal_Wrapper/></Object><Object name="Right"><Portal_Wrapper/></Object>
	</Object>)")
	                         .Instantiate();
	auto& group = *gate.GetComponent<PortalGroup>();
	const auto& left = *gate.Find("Left")->GetComponent<Portal>();
	auto& right = *gate.Find("Right")->GetComponent<Portal>();
	// Opened here and again by the group, the right portal has two users. The group's Close takes
	// away one of them, whereas the left portal had only the group.
	right.Open();
	group.Open();
	EXPECT_TRUE(left.InOpened() && right.InOpened());
	group.Close();
	EXPECT_FALSE(left.InOpened());
	EXPECT_TRUE(right.InOpened()) << "another user keeps it open";
	// A group has no opened state of its own to ask for, and its GroupOpen and GroupClose refuse
	// as well: these calls throw a logic_error.
	EXPECT_THROW(group.InOpened(), std::logic_error);
	EXPECT_THROW(group.GroupOpen(), std::logic_error);
	EXPECT_THROW(group.GroupClose(), std::logic_error);
	Scenes::Clear();
}

TEST(SharedObjectTest, SharedBoxAndPointerLoadFromATemplate)
{
	LogLines log;
	// The box and the pointer both name "Wall", which comes after them in the template, so the
	// names can be resolved only once the whole tree exists.
	const SceneObject& hall = *MakeTemplate("Hall", R"(<Object name="Hall">
		<SharedBox_Wrapper m_ExclusiveForListedSectors="false"><m_MeshRenderers><Item>Wall</Item></m_MeshRenderers></SharedBox_Wrapper>
		<PointerToSceneObject m_Pointer="Wall"/>
		<Object name="Wall"><MeshRenderer/></Object></Object>)")
	                               .Instantiate();
	EXPECT_EQ(hall.GetComponent<PointerToSceneObject>()->m_Pointer->Name(), "Wall");
	EXPECT_EQ(hall.GetComponent<SharedBox>()->m_MeshRenderers.size(), 1u);
	EXPECT_TRUE(log.Complaints().empty());
	Scenes::Clear();
}

TEST(EnginePhysicsSolverTest, MovesItsObjectAwayBeforeDestroyingIt)
{
	SceneObject& parent = SceneObject::Create("Parent");
	SceneObject& child = SceneObject::Create("Child");
	child.SetParent(&parent);
	child.AddComponent<EnginePhysicsSolver>();
	// The child has no offset of its own, so after a frame it has to be exactly where its parent
	// is.
	parent.SetPosition({1.0f, 2.0f, 3.0f});
	RunFrame();
	EXPECT_EQ(child.Position(), Vector3(1.0f, 2.0f, 3.0f));
	parent.Destroy();
	// The child survives its parent's destruction: after two frames it still exists but has been
	// moved up to a height of 1000, and the third frame removes it. From then on the reference to
	// it must not be used, so the last check looks it up by name.
	RunFrame();
	RunFrame();
	ASSERT_NE(FindObject("Child"), nullptr);
	EXPECT_EQ(child.Position().Y, 1000.0f);
	RunFrame();
	EXPECT_EQ(FindObject("Child"), nullptr);
	Scenes::Clear();
}
