// Parts that come off bodies and objects.

#include "engine/core/SceneObject.h"
#include "engine/physics/Collider.h"
#include "game/characters/ragdoll/GorePiece.h"
#include "game/characters/ragdoll/RagdollHeadData.h"
#include "tests/support/Frames.h"
#include "tests/support/TemplateText.h"

#include <gtest/gtest.h>

using engine::SceneObject;
using engine::Vector3;

TEST(GorePieceTest, PieceSinksAndReturnsToItsOwnerOrIsDestroyed)
{
	const engine::Template piece = MakeTemplate("Piece", R"(<Object name="Piece">
		<GorePiece m_TimeToPhysOff="2" m_TimeToDestruction="1"/><RigidBody/><SphereCollider Radius="0.1"/></Object>)");
	SceneObject& ground = SceneObject::Create("Ground");
	ground.SetPosition({0.0f, -0.5f, 0.0f});
	ground.AddComponent<engine::BoxCollider>().SetSize({20.0f, 1.0f, 20.0f});
	SceneObject& body = SceneObject::Create("Body");
	body.SetPosition({5.0f, 0.0f, 5.0f});
	const engine::Ref<SceneObject> kept = piece.Instantiate(Vector3(0.0f, 1.0f, 0.0f), {});
	const engine::Ref<SceneObject> lost = piece.Instantiate(Vector3(2.0f, 1.0f, 0.0f), {});
	const engine::Ref<SceneObject> called = piece.Instantiate(Vector3(4.0f, 1.0f, 0.0f), {});
	RunFrame();
	kept->GetComponent<GorePiece>()->StartDestruction(&body);
	lost->GetComponent<GorePiece>()->StartDestruction(nullptr);
	called->GetComponent<GorePiece>()->StartDestruction(&body);
	RunSeconds(1.5);
	EXPECT_NEAR(kept->Position().Y, 0.1f, 0.03f);
	called->GetComponent<GorePiece>()->ForceReturn();
	EXPECT_FALSE(called->IsActive());
	called->SetActive(true); // reused: its old animation must not continue
	RunSeconds(1.3);
	EXPECT_LT(kept->Position().Y, 0.0f) << "below the ground";
	RunSeconds(0.5);
	EXPECT_FALSE(lost);
	ASSERT_TRUE(kept);
	EXPECT_FALSE(kept->IsActive());
	EXPECT_EQ(kept->Parent(), &body);
	EXPECT_EQ(kept->LocalPosition(), Vector3());
	EXPECT_TRUE(called->IsActive());
}

TEST(RagdollHeadDataTest, HeadDataAreFoundByThePrefixOfTheModelName)
{
	EXPECT_EQ(RagdollHeadData::GetHeadSize("Swat_1_Far"), 1.4f);
	EXPECT_EQ(RagdollHeadData::GetHeadPosition("Suit_1"), -0.02f);
	EXPECT_EQ(RagdollHeadData::GetHeadSize("A_Swat_1"), RagdollHeadData::m_BaseSizeModifier);
	EXPECT_EQ(RagdollHeadData::GetHeadPosition(""), RagdollHeadData::m_BaseHeadMovement);
}
