#include "game/abilities/effects/AbilityBulldozer3PV.h"

#include "engine/animation/Animator.h"
#include "engine/core/Fields.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/RigidBody.h"
#include "game/ai/framework/BaseBrain_Component.h"
#include "game/characters/models/AssetLoader_3pvModel.h"
#include "game/core/pools/PooledRigidbody.h"
#include "game/core/scene/PseudoObjectLinker.h"
#include "game/player/camera/AimPointUpdater.h"
#include "game/weapons/thirdperson/BendModelAccordingAim.h"
#include "game/weapons/thirdperson/ShooterComponent3PV.h"

using engine::SceneObject;
using Fetchwell::AssetLoading::AssetLoaders::AssetLoader_3pvModel;

namespace
{

const engine::Registration<AbilityBulldozer3PV> ABILITY_BULLDOZER_3PV_REGISTRATION("AbilityBulldozer3PV");
const engine::Registration<AbilityGravebreaker3PV> ABILITY_GRAVEBREAKER_3PV_REGISTRATION("AbilityGravebreaker3PV");

constexpr float CHANGE_EFFECT_SECONDS = 5.0f;

} // namespace

void AbilityBulldozer3PV::Describe(engine::TypeDescription& outType)
{
	AbilityWithHandAnimation3PV::Describe(outType);
	outType.Field("m_EffectTransform", &AbilityBulldozer3PV::m_EffectTransform);
}

void AbilityBulldozer3PV::UseAbility(const AbilityUse& inUse)
{
	AbilityWithHandAnimation3PV::UseAbility(inUse);
	if (const SceneObject* root = inUse.Source->Memory().RootTransform.Get())
	{
		LoadBody(*root);
	}
}

void AbilityBulldozer3PV::LoadBody(const SceneObject& inCharacter)
{
	if (!m_AssetLoader)
	{
		m_AssetLoader = inCharacter.GetComponent<AssetLoader_3pvModel>();
	}
	if (m_AssetLoader && !IsLoaded())
	{
		m_AssetLoader->Load3pvModelAbility(m_BulldozerCharacter, {{m_BulldozerWeaponID, 0, "", 0, 0, 0.0f}},
		                                   {this, &AbilityBulldozer3PV::HandleWeaponLoaded});
	}
}

void AbilityBulldozer3PV::HandleWeaponLoaded(WeaponDefs::WeaponID inWeapon, SceneObject& inModel)
{
	m_Weapon = inModel;
	OnWeaponLoaded(inWeapon, inModel);
}

engine::Animator* AbilityBulldozer3PV::SwitchBodyForWeapon(WeaponDefs::WeaponID inHeldWeapon,
                                                           const SceneObject& inCharacter)
{
	if (!IsLoaded())
	{
		return nullptr;
	}
	if (inHeldWeapon != m_BulldozerWeaponID)
	{
		return SwitchToNormalModel();
	}
	const auto* brain = inCharacter.GetComponentInChildren<BaseBrain_Component>(true);
	return SwitchToBulldozer(brain != nullptr ? brain->GetBrain() : nullptr,
	                         inCharacter.GetComponent<engine::CharacterController>());
}

engine::Animator* AbilityBulldozer3PV::SwitchToBulldozer(BasicBrain* inBrain, engine::CharacterController* inBody)
{
	SceneObject* heavy = m_AssetLoader ? m_AssetLoader->PlayerModelAbility() : nullptr;
	if (m_IsBulldozerActive || heavy == nullptr)
	{
		return nullptr;
	}
	m_IsBulldozerActive = true;
	PlayChangeEffect();
	m_AssetLoader->ShowBody(true);
	if (auto* bend = m_AssetLoader->GetComponent<BendModelAccordingAim>())
	{
		bend->AddTarget(*heavy);
	}
	AimPointUpdater::AddSpecialTarget(heavy, MultiplayerDefs::Side::SideBlue);
	if (m_Weapon)
	{
		m_Weapon->SetActive(true);
		auto* shooter = m_Weapon->GetComponent<ShooterComponent3PV>();
		if (shooter != nullptr && inBrain != nullptr)
		{
			shooter->SetupShooter(*inBrain, inBody);
		}
		if (auto* held = m_Weapon->GetComponent<PooledRigidbody>())
		{
			held->Rigidbody()->SetKinematic(true);
			held->Activate();
		}
	}
	return m_AssetLoader->PlayerAbilityAnimator();
}

engine::Animator* AbilityBulldozer3PV::SwitchToNormalModel()
{
	if (!m_IsBulldozerActive || !m_AssetLoader)
	{
		return nullptr;
	}
	m_IsBulldozerActive = false;
	m_AssetLoader->ShowBody(false);
	if (SceneObject* heavy = m_AssetLoader->PlayerModelAbility())
	{
		AimPointUpdater::RemoveSpecialTarget(heavy);
		if (auto* bend = m_AssetLoader->GetComponent<BendModelAccordingAim>())
		{
			bend->RemoveTarget(*heavy);
		}
	}
	PlayChangeEffect();
	return m_AssetLoader->PlayerAnimator();
}

void AbilityBulldozer3PV::PlayChangeEffect()
{
	if (m_EffectTransform)
	{
		SceneObject& effect = *m_EffectTransform.Instantiate();
		effect.SetPosition(Holder().Position());
		effect.AddComponent<PseudoObjectLinker_Wrapper>().LinkToObject(&Holder());
		effect.DestroyAfter(CHANGE_EFFECT_SECONDS);
	}
}
