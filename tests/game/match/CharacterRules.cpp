#include "tests/game/match/CharacterRules.h"

#include "engine/animation/Animator.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/characters/appearance/OutlineMesh.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/models/AssetLoader_3pvModel.h"
#include "game/characters/ragdoll/RagdollController.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/Physics.h"
#include "game/defs/characters/MaskDefs.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <string_view>
#include <vector>

using engine::SceneObject;

namespace
{

using Bodies = Fetchwell::AssetLoading::AssetLoaders::AssetLoader_3pvModel;
using Mesh = engine::Ref<engine::Renderer>;

// A character as the client shows it.
struct Character
{
	explicit Character(SceneObject& outRoot) : Root(outRoot)
	{
		const SceneObject* body = FindVisibleBody(Root);
		IsHeavy = body != nullptr && body == Root.GetComponent<Bodies>()->PlayerModelAbility();
		if (body != nullptr)
		{
			Ragdoll = body->GetComponent<RagdollController>();
			Animator = body->GetComponent<engine::Animator>();
			Pieces = body->GetComponentsInChildren<OutlineMesh>();
		}
	}

	SceneObject& Root;
	bool IsHeavy; // shown with the body of a heavy unit
	// nullptr while the body loads
	const RagdollController* Ragdoll = nullptr;
	const engine::Animator* Animator = nullptr;
	std::vector<OutlineMesh*> Pieces; // body, armour, mask and weapon
};

// --- The rules. Each returns whether the character breaks it. ---

int CountVisible(const Character& inCharacter, std::string_view inPrefix)
{
	const auto isVisible = [](const Mesh& inMesh) { return inMesh && inMesh->IsRunning() && !inMesh->IsTooNear; };
	const auto isWanted = [&](const OutlineMesh* inPiece) {
		return inPiece->Holder().Name().starts_with(inPrefix) &&
		       std::all_of(inPiece->m_Meshes.begin(), inPiece->m_Meshes.end(), isVisible);
	};
	return static_cast<int>(std::count_if(inCharacter.Pieces.begin(), inCharacter.Pieces.end(), isWanted));
}

bool IsWithoutMask(const Character& inCharacter)
{
	return !inCharacter.IsHeavy && CountVisible(inCharacter, MaskDefs::T3PV_MASK_PREFIX) != 1;
}

bool IsWithoutWeapon(const Character& inCharacter)
{
	return CountVisible(inCharacter, WeaponDefs::T3PV_WEAPON_PREFIX) == 0;
}

bool HasSeveralWeapons(const Character& inCharacter)
{
	return CountVisible(inCharacter, WeaponDefs::T3PV_WEAPON_PREFIX) > 1;
}

bool IsRagdoll(const Character& inCharacter)
{
	return inCharacter.Ragdoll != nullptr && inCharacter.Ragdoll->RagdollActive();
}

bool IsPlayingDead(const Character& inCharacter)
{
	return inCharacter.Animator != nullptr &&
	       (!inCharacter.Animator->IsEnabled() || inCharacter.Animator->GetBool("Death"));
}

bool IsBodyElsewhere(const Character& inCharacter)
{
	if (inCharacter.Animator == nullptr)
	{
		return false;
	}
	const engine::Vector3 hips = inCharacter.Animator->Bone(engine::BodyBone::Hips)->Position();
	const engine::Vector3 head = inCharacter.Animator->Bone(engine::BodyBone::Head)->Position();
	const engine::Vector3 way = hips - inCharacter.Root.Position();
	const float back = engine::Distance(hips, head);
	return std::hypot(way.X, way.Z) > 0.8f || way.Y < 0.2f || way.Y > 1.6f || back < 0.3f || back > 1.1f;
}

template <class Condition>
bool HasMesh(const Character& inCharacter, Condition inCondition)
{
	return std::any_of(inCharacter.Pieces.begin(), inCharacter.Pieces.end(), [&](const OutlineMesh* inPiece) {
		return std::any_of(inPiece->m_Meshes.begin(), inPiece->m_Meshes.end(),
		                   [&](const Mesh& inMesh) { return inMesh && inCondition(*inMesh); });
	});
}

// Hidden by the outline, as if it were next to the camera.
bool IsPartlyHidden(const Character& inCharacter)
{
	return HasMesh(inCharacter, std::mem_fn(&engine::Renderer::IsTooNear));
}

bool HasEffect(const Character& inCharacter, const char* inKeyword)
{
	return HasMesh(inCharacter, [=](const engine::Renderer& inMesh) {
		return inMesh.SharedMaterial() != nullptr && inMesh.SharedMaterial()->IsKeywordEnabled(inKeyword);
	});
}

bool IsDissolved(const Character& inCharacter)
{
	return HasEffect(inCharacter, "_ALPHATEST_ON");
}

bool IsGlowing(const Character& inCharacter)
{
	return HasEffect(inCharacter, "INVULNERABILITY_ON");
}

bool HasWrongOutline(const Character& inCharacter)
{
	const bool isTeammate = inCharacter.Root.GetComponent<HumanGameData>()->MultiplayerSide() ==
	                        PlayerGameData::CurrentClient()->MultiplayerSide();
	return HasMesh(inCharacter, [=](const engine::Renderer& inMesh) {
		return (inMesh.Holder().Layer() == Physics::Friend) != isTeammate;
	});
}

bool IsJammed(const Character& inCharacter)
{
	return std::any_of(inCharacter.Pieces.begin(), inCharacter.Pieces.end(),
	                   [](const OutlineMesh* inPiece) { return !inPiece->HandleOutline(); });
}

// Death animations take longer, except after heavy damage or next to a wall.
constexpr double MIN_FALL_SECONDS = 0.3;

struct Rule
{
	const char* Fault;
	double MaxSeconds; // of game time, for example while something loads
	bool (*IsBroken)(const Character& inCharacter);
};
constexpr Rule RULES[] = {
    {"wears no mask", 6.0, IsWithoutMask},
    {"holds no weapon", 6.0, IsWithoutWeapon},
    {"holds several weapons", 2.0, HasSeveralWeapons},
    {"is partly hidden", 1.0, IsPartlyHidden},
    {"is alive, but a ragdoll", 1.0, IsRagdoll},
    {"is alive, but plays dead", 1.0, IsPlayingDead},
    {"has its body elsewhere", 1.0, IsBodyElsewhere},
    {"is dissolved", 1.0, IsDissolved},
    {"glows on and on", 12.0, IsGlowing},
    {"has the wrong outline", 3.0, HasWrongOutline},
    {"lacks its outline long after a jammer", 25.0, IsJammed},
};

} // namespace

const SceneObject* FindVisibleBody(const SceneObject& inCharacter)
{
	const auto& bodies = *inCharacter.GetComponent<Bodies>();
	if (bodies.PlayerModelAbility() != nullptr && bodies.PlayerModelAbility()->IsActive())
	{
		return bodies.PlayerModelAbility();
	}
	// The root object of a bot is its normal body.
	return inCharacter.GetComponent<RagdollController>() != nullptr ? &inCharacter : bodies.PlayerModel();
}

void CharacterRules::Check()
{
	const GameModeBase* mode = GameManager::CurrentGameMode();
	if (mode == nullptr || !mode->IsRound() || PlayerGameData::CurrentClient() == nullptr)
	{
		m_Since.clear();
		return;
	}
	const bool isTimeForLives = ++m_Frames % 3 == 0; // saves a third of the client's processor time
	for (const HumanStatus* status : engine::FindComponents<HumanStatus>())
	{
		if (dynamic_cast<const PlayerStatus*>(status) == nullptr) // the client's own player
		{
			CheckDeath(*status);
			if (isTimeForLives)
			{
				CheckLife(*status);
			}
		}
	}
}

void CharacterRules::CheckDeath(const HumanStatus& inStatus)
{
	const int id = inStatus.Holder().InstanceId();
	if (!inStatus.IsDeath())
	{
		m_Lives[id] = engine::Time::Now();
	}
	else if (const auto life = m_Lives.find(id); life != m_Lives.end() && IsRagdoll(Character(inStatus.Holder())))
	{
		++m_Ragdolls;
		m_HastyRagdolls += engine::Time::Now() - life->second < MIN_FALL_SECONDS;
		m_Lives.erase(life);
	}
}

void CharacterRules::CheckLife(const HumanStatus& inStatus)
{
	const double now = engine::Time::Now();
	const Character character(inStatus.Holder());
	// Characters who block the view are hidden.
	const bool isIgnored =
	    inStatus.IsDeath() || PlayerGameData::IsCurrentClientDead() ||
	    OutlineMesh::IsNear(character.Root.Position(), PlayerGameData::CurrentClient()->Holder().Position(), 1.0f);
	for (const Rule& rule : RULES)
	{
		const std::pair<int, std::string> fault(character.Root.InstanceId(), rule.Fault);
		if (isIgnored || !rule.IsBroken(character))
		{
			m_Since.erase(fault);
		}
		else if (now - m_Since.try_emplace(fault, now).first->second > rule.MaxSeconds)
		{
			const GameModeBase& mode = *GameManager::CurrentGameMode();
			m_Faults.try_emplace(character.Root.Name() + " " + rule.Fault,
			                     std::string(engine::EnumName(mode.GameState())) + " " +
			                         std::to_string(mode.SecondsLeft()));
		}
	}
}

void CharacterRules::ExpectNoFaults() const
{
	EXPECT_THAT(m_Faults, testing::IsEmpty());
	EXPECT_LT(m_HastyRagdolls, m_Ragdolls / 2) << "of " << m_Ragdolls << " deaths were seen without an animation";
}
