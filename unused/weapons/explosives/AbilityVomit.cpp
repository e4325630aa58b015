/*
 * Runs an enemy's vomit attack and keeps the areas where it is refused. Enabling the mouth starts
 * a stream that drops a puddle, plays particles at the mouth until the time is up, and then
 * deactivates its object. The puddle aligns its particles with the ground, adds up to four parts
 * around itself, and schedules its own destruction. Puddles and blockers are in the same registry
 * while they are enabled, and CanVomit tests a position against both. The stream itself doesn't
 * ask CanVomit.
 */
#include "unused/weapons/explosives/AbilityVomit.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/ParticleSystem.h"
#include "game/characters/records/BasicBrain.h"
#include "game/core/scene/Physics.h"
#include "game/weapons/explosives/PeriodicDamageInRange.h"
#include "unused/weapons/explosives/AbilityVomitManager.h"

#include <algorithm>
#include <array>

using engine::Quaternion;
using engine::Vector3;

namespace
{

const engine::Registration<AbilityVomitManager> VOMIT_MANAGER_REGISTRATION("AbilityVomitManager");
const engine::Registration<AbilityVomitEnemyMouth> VOMIT_MOUTH_REGISTRATION("AbilityVomitEnemyMouth");
const engine::Registration<AbilityVomitEnemyGround> VOMIT_GROUND_REGISTRATION("AbilityVomitEnemyGround");
const engine::Registration<AbilityVomitEnemyGroundBlocker> VOMIT_BLOCKER_REGISTRATION("AbilityVomitEnemyGroundBlocker");

// Corners of a square around the puddle, each about 1.27 from its centre (0.9 times the square
// root of 2). Y is zero because FindGround looks up the height.
constexpr std::array<Vector3, 4> SPREAD_OFFSETS{
    {{0.9f, 0.0f, 0.9f}, {-0.9f, 0.0f, 0.9f}, {0.9f, 0.0f, -0.9f}, {-0.9f, 0.0f, -0.9f}}};
constexpr float HEIGHT_ABOVE_GROUND = 0.01f;
constexpr float PROBE_HEIGHT = 0.3f;
constexpr float PROBE_LENGTH = 0.6f;

std::optional<engine::RayHit> FindGround(const Vector3& inPosition)
{
	// The ray starts above the position, so ground slightly higher than it is found too. For a
	// height of 2.0 it runs from 2.3 down to 1.7, and ground outside that span gives an empty
	// result.
	return engine::PhysicsWorld::Raycast({inPosition + Vector3::Up() * PROBE_HEIGHT, -Vector3::Up()}, PROBE_LENGTH,
	                                     Physics::StaticObjects);
}

} // namespace

// --- Registry ---

void AbilityVomitManager::RegisterVomit(engine::SceneObject& inTransform, float inRadius)
{
	// The radius is stored squared, 5 becoming 25, so that CanVomit can compare squared distances
	// without a square root.
	m_VomitList.push_back({inTransform, inRadius * inRadius});
}

void AbilityVomitManager::UnregisterVomit(const engine::SceneObject& inTransform)
{
	// Also drops entries whose object is gone, since they can no longer be matched by address.
	std::erase_if(m_VomitList, [&](const VomitHolder& inEach) {
		return !inEach.m_Transform || inEach.m_Transform.Get() == &inTransform;
	});
}

bool AbilityVomitManager::CanVomit(const Vector3& inPosition) const
{
	// An empty list allows vomiting everywhere. With a radius of 5, a point 4 away is blocked (16
	// < 25), but one exactly 5 away is allowed. Height counts in the distance.
	return std::none_of(m_VomitList.begin(), m_VomitList.end(), [&](const VomitHolder& inEach) {
		return inEach.m_Transform &&
		       (inEach.m_Transform->Position() - inPosition).SquaredLength() < inEach.m_SizeRadius2;
	});
}

// --- The stream ---

void AbilityVomitEnemyMouth::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_VomitParticleSystem", &AbilityVomitEnemyMouth::m_VomitParticleSystem);
	outType.Field("m_GroundVomit", &AbilityVomitEnemyMouth::m_GroundVomit);
}

// Runs one activation of the mouth. HandleEnabled and HandleDisabled both change m_TaskID, so a
// stream whose number no longer matches has been replaced or switched off.
engine::Task AbilityVomitEnemyMouth::Stream(int inTaskID)
{
	co_await engine::NextFrame();
	CreatePuddle();
	m_VomitParticleSystem->Play();
	const double end = engine::Time::Now() + m_Duration;
	while (inTaskID == m_TaskID && engine::Time::Now() < end)
	{
		FollowMouth();
		co_await engine::NextFrame();
	}
	m_VomitParticleSystem->StopEmitting();
	if (inTaskID == m_TaskID)
	{
		// Emission has stopped, but particles already in the air need time to finish, so the
		// object stays active a little longer.
		co_await engine::Seconds(m_VomitParticleSystem->Duration());
	}
	// Another stream may have started by now.
	if (inTaskID == m_TaskID)
	{
		Holder().SetActive(false);
	}
}

void AbilityVomitEnemyMouth::CreatePuddle()
{
	// Without an owner or a puddle template the stream still plays but leaves no puddle.
	const engine::SceneObject* root = m_OwnerBrain ? m_OwnerBrain->Memory().RootTransform.Get() : nullptr;
	if (root != nullptr && m_GroundVomit)
	{
		// A root at (2, 0, 3) facing (0, 0, 1) puts the puddle at (2, 0, 4).
		engine::SceneObject& puddle = *m_GroundVomit.Instantiate(root->Position() + root->Forward(), {});
		puddle.GetComponent<AbilityVomitEnemyGround>()->SetOwnerBrain(m_OwnerBrain.Get());
	}
}

void AbilityVomitEnemyMouth::FollowMouth()
{
	if (m_LinkTransform)
	{
		// The stream points against the link's forward axis and is flattened to the horizontal: a
		// forward of (0.6, 0.8, 0) gives (-0.6, 0, 0).
		Vector3 direction = -m_LinkTransform->Forward();
		direction.Y = 0.0f;
		Holder().SetPose(m_LinkTransform->Position(), Quaternion::LookRotation(direction));
	}
}

// --- The puddle ---

void AbilityVomitEnemyGround::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_VomitGroundParticleSystem", &AbilityVomitEnemyGround::m_VomitGroundParticleSystem);
	outType.Field("m_VomitGroundParticleOffset", &AbilityVomitEnemyGround::m_VomitGroundParticleOffset);
	outType.Field("m_PeriodicDamage", &AbilityVomitEnemyGround::m_PeriodicDamage);
}

void AbilityVomitEnemyGround::SetOwnerBrain(BasicBrain* inBrain)
{
	if (m_PeriodicDamage)
	{
		m_PeriodicDamage->SetOwnerBrain(inBrain);
	}
}

void AbilityVomitEnemyGround::HandleCreated()
{
	// HandleEnabled derives the puddle's lifetime from this value, so it has to be read before
	// then.
	m_Duration = m_VomitGroundParticleSystem->Duration();
}

void AbilityVomitEnemyGround::HandleEnabled()
{
	if (const auto ground = FindGround(Holder().Position()))
	{
		// The normal serves as the forward axis, so the particle system faces away from the
		// surface, on slopes too. Without ground in reach it keeps its pose.
		m_VomitGroundParticleSystem->Holder().SetPose(ground->Point,
		                                              Quaternion::LookRotation(ground->Normal, Vector3::Forward()));
	}
	StartTask(Spread());
	// Slightly longer than the particle system, so that its end isn't cut off: 4 seconds become
	// 4.04.
	Holder().DestroyAfter(m_Duration * 1.01f);
	if (AbilityVomitManager* manager = AbilityVomitManager::Instance())
	{
		manager->RegisterVomit(Holder(), BLOCK_VOMIT_RADIUS);
	}
}

void AbilityVomitEnemyGround::HandleDisabled()
{
	if (AbilityVomitManager* manager = AbilityVomitManager::Instance())
	{
		manager->UnregisterVomit(Holder());
	}
}

engine::Task AbilityVomitEnemyGround::Spread()
{
	// One part per frame, which spreads out the cost of the raycasts and instances.
	for (const Vector3& offset : SPREAD_OFFSETS)
	{
		co_await engine::NextFrame();
		CreateSpreadingParticle(offset);
	}
}

void AbilityVomitEnemyGround::CreateSpreadingParticle(const Vector3& inOffset)
{
	// A corner without ground in reach, such as one beyond a ledge, gets no part, so nothing hangs
	// in the air.
	const auto ground = FindGround(Holder().Position() + inOffset);
	if (ground && m_VomitGroundParticleOffset)
	{
		// Lifted a little so that the part doesn't lie in the same plane as the ground. The offset
		// as up direction gives the parts different rotations.
		engine::SceneObject& part = *m_VomitGroundParticleOffset.Instantiate(
		    ground->Point + Vector3::Up() * HEIGHT_ABOVE_GROUND, Quaternion::LookRotation(ground->Normal, inOffset));
		part.SetParent(&Holder());
		part.SetActive(true);
	}
}

// --- Blocked areas ---

void AbilityVomitEnemyGroundBlocker::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Radius", &AbilityVomitEnemyGroundBlocker::m_Radius);
	outType.Field("m_DrawGizmos", &AbilityVomitEnemyGroundBlocker::m_DrawGizmos);
}

void AbilityVomitEnemyGroundBlocker::HandleEnabled()
{
	if (AbilityVomitManager* manager = AbilityVomitManager::Instance())
	{
		// The radius is copied on registration, so a later change to m_Radius has no effect until
		// the blocker is enabled again.
		manager->RegisterVomit(Holder(), m_Radius);
	}
}

void AbilityVomitEnemyGroundBlocker::HandleDisabled()
{
	if (AbilityVomitManager* manager = AbilityVomitManager::Instance())
	{
		manager->UnregisterVomit(Holder());
	}
}
