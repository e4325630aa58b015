#include "game/net/entities/player/PlayerPose.h"

#include "engine/animation/Animator.h"
#include "engine/core/Template.h"
#include "game/core/scene/Extensions.h"
#include "game/net/entities/combat/ThirdPersonWeapon.h"
#include "game/net/schema/CharacterStates.h"
#include "game/weapons/thirdperson/BendModelAccordingAim.h"

using engine::SceneObject;
using engine::Vector3;

namespace
{

// A player's hitboxes and their offsets from the bones of the same name: as on the bodies that clients see.
struct Part
{
	const char* Name;
	Vector3 Place;
};
constexpr Part PARTS[] = {
    {"Hips", {0.0f, 0.03f, 0.0f}}, {"Chest", {0.0f, 0.05f, 0.0f}}, {"Head", {0.0f, 0.135f, 0.01f}}};

} // namespace

void NetStateUtils::AnimateAction(engine::Animator& outAnimator, const IB_PlayerState& inState)
{
	outAnimator.SetBool("Shoot", inState.Shoot());
	outAnimator.SetBool("Reload", inState.Reload());
	outAnimator.SetBool("Full", !inState.Reload());
	outAnimator.SetBool("Jump", inState.IsJump());
}

PlayerPose::PlayerPose(SceneObject& outBody)
{
	SceneObject& pose = *engine::Template::Load("Players/Pose").Instantiate();
	for (const Part& part : PARTS)
	{
		SceneObject* box = Extensions::GetSceneObjectInChildren(outBody, part.Name, false, true);
		box->SetParent(Extensions::GetSceneObjectInChildren(pose, part.Name, false, true));
		box->SetLocalPosition(part.Place);
		box->SetLocalRotation({});
	}
	Extensions::LinkAndResetTransform(pose, &outBody);
	m_Animator = pose.GetComponent<engine::Animator>();
	m_Bend = pose.GetComponent<BendModelAccordingAim>();
	m_Bend->AddTarget(pose);
}

void PlayerPose::Follow(const IB_PlayerState& inState)
{
	// The first-person animator has the walking parameters. Clients get them from there as well.
	if (const engine::Animator* hands = inState.BoundAnimator())
	{
		for (const char* speed : {"Speed", "Direction"})
		{
			m_Animator->SetFloat(speed, hands->GetFloat(speed));
		}
		for (const char* way : {"Crouch", "Run", "Aim"})
		{
			m_Animator->SetBool(way, hands->GetBool(way));
		}
	}
	const auto weapon = static_cast<WeaponDefs::WeaponID>(inState.WeaponID());
	if (NetStateUtils::IsSeenInHands(weapon))
	{
		NetStateUtils::AnimateWeapon(*m_Animator, weapon);
	}
	NetStateUtils::AnimateAction(*m_Animator, inState);
	m_Animator->SetInteger("POI", inState.POIAction());
	m_Bend->SetPitch(inState.Pitch());
}
