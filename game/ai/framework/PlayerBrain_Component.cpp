#include "game/ai/framework/PlayerBrain_Component.h"

#include "engine/core/Fields.h"
#include "engine/physics/CharacterController.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/core/scene/Extensions.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/player/control/PlayerController.h"
#include "game/player/viewmodel/AssetLoader_Weapon.h"

using Fetchwell::AssetLoading::AssetLoaders::AssetLoader_Weapon;

namespace
{
const engine::Registration<PlayerBrain_Component> PLAYER_BRAIN_COMPONENT("PlayerBrain_Component");
} // namespace

void PlayerBrain_Component::Describe(engine::TypeDescription& outType)
{
	HumanBrain_Component::Describe(outType);
	outType.Field("m_PlayerStatus", &PlayerBrain_Component::m_PlayerStatus);
}

void PlayerBrain_Component::HandleCreated()
{
	HumanBrain_Component::HandleCreated();
	if (m_PlayerStatus)
	{
		m_PlayerStatus->OnDestruction.Add(this, &PlayerBrain_Component::PlayerStatusOnDestruction);
		m_PlayerStatus->OnReset.Add(this, &PlayerBrain_Component::PlayerStatusOnRevive);
	}
	// Once the local player's camera is loaded, the aim point follows the first-person body.
	m_WeaponAssetLoader = NetworkingUtilities::IsController(*this) && m_PlayerStatus
	                          ? m_PlayerStatus->GetComponentInChildren<AssetLoader_Weapon>(true)
	                          : nullptr;
	if (m_WeaponAssetLoader)
	{
		m_WeaponAssetLoader->OnCameraLoaded.Add(this, &PlayerBrain_Component::OnCameraLoaded);
	}
}

void PlayerBrain_Component::OnCameraLoaded(engine::SceneObject&, engine::SceneObject&)
{
	constexpr engine::Vector3 CHEST_OVER_HIPS{0.0f, 0.3f, 0.0f};
	m_WeaponAssetLoader->OnCameraLoaded.Remove(this, &PlayerBrain_Component::OnCameraLoaded);
	engine::SceneObject* const hips =
	    m_ChestTransform ? Extensions::GetSceneObjectInChildren(*m_ChestTransform, "Hips_FPV", false, true) : nullptr;
	if (hips == nullptr || GetBrainSpecific() == nullptr)
	{
		return;
	}
	engine::SceneObject& chest = engine::SceneObject::Create("ChestTransform");
	Extensions::LinkAndResetTransform(chest, hips);
	chest.SetLocalPosition(CHEST_OVER_HIPS);
	HumanMemory& memory = GetBrainSpecific()->HumanMemory();
	memory.ChestTransform = chest;
	memory.HeadTransform = chest;
}

void PlayerBrain_Component::SetupMemory(BasicBrain& outBrain)
{
	HumanBrain_Component::SetupMemory(outBrain);
	const auto* body = m_PlayerStatus ? m_PlayerStatus->GetComponent<engine::CharacterController>() : nullptr;
	if (body != nullptr)
	{
		outBrain.SizeRadius = body->Radius();
	}
}

void PlayerBrain_Component::PlayerStatusOnDestruction(float inRemainingHP, DestructionDefs::DamageType, const HitInfo*)
{
	SetEnabled(false);
	if (inRemainingHP <= 0.0f)
	{
		m_PlayerStatus->StartTask(DisableAfterLanding());
	}
}

// A player who dies in the air falls to the ground first.
engine::Task PlayerBrain_Component::DisableAfterLanding()
{
	const auto* player = m_PlayerStatus->GetComponent<PlayerController>();
	while (m_PlayerStatus->IsDeath() && player != nullptr && !player->ControllerMove()->State().m_IsGrounded)
	{
		co_await engine::NextFrame();
	}
	if (m_PlayerStatus->IsDeath())
	{
		EnableCollisions(false);
	}
}

void PlayerBrain_Component::PlayerStatusOnRevive()
{
	SetEnabled(true);
	EnableCollisions(true);
}

void PlayerBrain_Component::EnableCollisions(bool inIsEnabled)
{
	if (auto* body = m_PlayerStatus->GetComponent<engine::CharacterController>())
	{
		body->SetEnabled(inIsEnabled);
	}
}
