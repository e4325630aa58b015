#include "game/ai/controllers/TeammateSeparation.h"

#include "engine/core/Time.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/physics/CharacterController.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/ai/memory/HumanResources.h"
#include "game/ai/nodes/HumanNodes.h"
#include "game/ai/paths/AIAgentPath.h"
#include "game/characters/records/HumanGameData.h"

#include <algorithm>
#include <cmath>

namespace
{

using engine::Vector3;

// Metres between two bodies.
constexpr float ROOM = 0.6f;
constexpr float TOO_CLOSE = 0.45f;

float FlatDistance(const Vector3& inA, const Vector3& inB)
{
	return std::hypot(inA.X - inB.X, inA.Z - inB.Z);
}

// What keeps a body where it is. Of two bodies, the one with the weaker hold steps aside.
enum class Hold
{
	Free,
	UsesTarget, // such as a drill, which several bots can use at once
	Fixed
};

// Players can't be moved, either.
Hold HoldOf(const HumanMemory& inMemory)
{
	const HumanResources* const resources = inMemory.HumanResources.get();
	if (resources == nullptr || resources->IsInCover.GetValue() || resources->IsThrowingGrenade.GetValue() ||
	    resources->IsCrouching.GetValue() != EnemyDefs::ActualCrouch::Standing || inMemory.Script.ScriptOverride ||
	    inMemory.Script.IsBarAnimationRunning)
	{
		return Hold::Fixed;
	}
	const auto* const data = inMemory.RootTransform->GetComponent<HumanGameData>();
	return data != nullptr && data->IsUsingTarget() ? Hold::UsesTarget : Hold::Free;
}

bool MustYield(const HumanMemory& inMemory, const HumanMemory& inTeammate)
{
	const Hold mine = HoldOf(inMemory);
	const Hold theirs = HoldOf(inTeammate);
	return mine != Hold::Fixed && (mine < theirs || (mine == theirs && inMemory.AI_ID.ID > inTeammate.AI_ID.ID));
}

} // namespace

Vector3 TeammateSeparation::Adjust(const Vector3& inPathVelocity)
{
	constexpr float STEP_SPEED = 1.2f;       // metres per second
	constexpr float BEHIND_TEAMMATE = 0.75f; // share of the speed
	constexpr double SECONDS_BETWEEN_LOOKS = 0.2;
	constexpr float SAME_DESTINATION = 1.5f; // metres
	constexpr float MAX_ASIDE = 3.0f;        // metres; farther away, the body has respawned
	const bool isLed = m_Path.IsTraversing() || m_Memory.Script.ScriptOverride;
	// Compares the ends of paths, not targets: a body that stops to use a drill gets a new target just ahead, and one
	// that sets off has its target before the path.
	const std::optional<Vector3> end = m_Path.PathEnd();
	m_IsAside = m_IsAside && !isLed && engine::Distance(RootPositionOf(m_Memory), m_Left) < MAX_ASIDE &&
	            (!end || engine::Distance(*end, m_Left) < SAME_DESTINATION);
	const bool isStanding = m_IsAside || inPathVelocity == Vector3::Zero();
	if (!isLed && engine::Time::Now() >= m_NextLook)
	{
		m_NextLook = engine::Time::Now() + SECONDS_BETWEEN_LOOKS;
		m_IsInTeammate = !isStanding && IsInTeammateAhead(inPathVelocity);
		if (isStanding)
		{
			StepAside();
		}
	}
	if (!m_IsAside)
	{
		return m_IsInTeammate && !isLed ? inPathVelocity * BEHIND_TEAMMATE : inPathVelocity;
	}
	const Vector3 me = RootPositionOf(m_Memory);
	const Vector3 way{m_Place.X - me.X, 0.0f, m_Place.Z - me.Z};
	const bool isThere = way.Length() < STEP_SPEED * engine::Time::Delta() || engine::Time::Now() > m_StepUntil;
	return isThere ? Vector3::Zero() : way.Normalized() * STEP_SPEED;
}

void TeammateSeparation::StepAside()
{
	constexpr double LONGEST_STEP = 1.0; // seconds, in case something is in the way
	const Vector3 me = RootPositionOf(m_Memory);
	const HumanMemory* const teammate = FindTeammateAt(m_IsAside ? m_Place : me, TOO_CLOSE);
	if (teammate != nullptr && MustYield(m_Memory, *teammate))
	{
		const Vector3 left = m_IsAside ? m_Left : me;
		if (FindPlace(RootPositionOf(*teammate)))
		{
			m_IsAside = true;
			m_Left = left;
			m_StepUntil = engine::Time::Now() + LONGEST_STEP;
		}
	}
	else if (m_IsAside && FindTeammateAt(m_Left, ROOM) == nullptr)
	{
		m_IsAside = false;
	}
}

// Whether a teammate runs the same way inside this body, or just ahead of it.
bool TeammateSeparation::IsInTeammateAhead(const Vector3& inPathVelocity) const
{
	const Vector3 ahead = RootPositionOf(m_Memory) + inPathVelocity.Normalized() * (ROOM * 0.5f);
	return FindTeammateAt(ahead, TOO_CLOSE, inPathVelocity) != nullptr;
}

const HumanMemory* TeammateSeparation::FindTeammateAt(const Vector3& inPlace, float inRoom,
                                                      const Vector3& inVelocity) const
{
	constexpr float SAME_FLOOR = 1.0f; // metres
	constexpr float SAME_PACE = 1.0f;  // metres per second
	const TeamAIManager* const manager = TeamAIManager_Component::Instance();
	const HumanMemory* found = nullptr;
	if (manager == nullptr)
	{
		return nullptr;
	}
	for (const TeamAIDefs::Side side : TeamAIDefs::GetFriendliesOfSide(m_Memory.AI_ID.Side))
	{
		manager->IterateThroughBrainsFromSide(side, [&](const BasicBrain& inBrain) {
			const BaseMemory& other = inBrain.Memory();
			const Vector3 place = RootPositionOf(other);
			// Mines have no character controller.
			if (&other != &m_Memory && other.RootTransform && other.CharacterController &&
			    std::abs(place.Y - inPlace.Y) < SAME_FLOOR && FlatDistance(place, inPlace) < inRoom &&
			    engine::Distance(other.CharacterController->Velocity(), inVelocity) < SAME_PACE && inBrain.IsAlive())
			{
				found = dynamic_cast<const HumanMemory*>(&other);
			}
		});
	}
	return found;
}

// Looks for free ground beside the teammate, preferably on this side.
bool TeammateSeparation::FindPlace(const Vector3& inTeammate)
{
	constexpr Vector3 REACH{0.3f, 1.0f, 0.3f};
	constexpr float SAME_PLACE = 0.1f; // metres
	const Vector3 me = RootPositionOf(m_Memory);
	const engine::NavigationMesh* const mesh = engine::Navigation::Mesh();
	const auto start = mesh != nullptr ? mesh->FindNearest(me, REACH) : std::nullopt;
	if (!start)
	{
		return false;
	}
	const Vector3 away = FlatDistance(me, inTeammate) > SAME_PLACE
	                         ? Vector3{me.X - inTeammate.X, 0.0f, me.Z - inTeammate.Z}.Normalized()
	                         : m_Memory.RootTransform->Right();
	for (const float angle : {0.0f, 45.0f, -45.0f, 90.0f, -90.0f, 135.0f, -135.0f, 180.0f})
	{
		const Vector3 place = inTeammate + engine::Quaternion::FromEuler(0.0f, angle, 0.0f) * away * ROOM;
		if (mesh->CanWalkStraight(*start, place) && FindTeammateAt(place, TOO_CLOSE) == nullptr)
		{
			m_Place = place;
			return true;
		}
	}
	return false;
}
