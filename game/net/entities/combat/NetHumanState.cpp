#include "game/net/entities/combat/NetHumanState.h"

#include "engine/animation/Animator.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/maths/Scalar.h"
#include "engine/net/Hitbox.h"
#include "engine/net/NetEntity.h"
#include "engine/physics/CharacterController.h"
#include "game/abilities/runtime/AbilitySynchronizationManager.h"
#include "game/ai/controllers/EnemyInitializer.h"
#include "game/ai/controllers/HumanController.h"
#include "game/ai/framework/BaseBrain_Component.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/assets/loading/AssetManager.h"
#include "game/backend/title/PfGameData.h"
#include "game/characters/appearance/MaskShotHandler.h"
#include "game/characters/appearance/Outlines.h"
#include "game/characters/health/CharacterDestroyer.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/models/AssetLoader_3pvModel.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/HumanData.h"
#include "game/characters/records/HumanGameData.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/core/text/Timestamp.h"
#include "game/defs/characters/PlayerAnimationDefs.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/hud/markers/IndicatorManagerHUD.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/match/heist/Drill.h"
#include "game/match/interaction/TargetInteraction.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/net/entities/combat/NetBody.h"
#include "game/net/entities/combat/NetDamage.h"
#include "game/net/entities/combat/ThirdPersonWeapon.h"
#include "game/net/schema/tokens/PlayerToken.h"
#include "game/weapons/holders/Weapon3PVManipulatorWithLoader.h"
#include "game/weapons/thirdperson/ObjectThrower3PV.h"
#include "game/weapons/thirdperson/ShooterBase3PV.h"

#include <algorithm>
#include <cmath>

using engine::Vector3;
using Fetchwell::AssetLoading::AssetManager;
using Fetchwell::AssetLoading::AssetLoaders::AssetLoader_3pvModel;

namespace
{

const engine::Registration<NetHumanState> NET_HUMAN_STATE_REGISTRATION("NetHumanState");

// Where a character waits until it is placed.
constexpr Vector3 WAITING_PLACE{1000.0f, 1000.0f, 1000.0f};

const PlayerToken* TokenOf(const engine::NetEntity& inEntity)
{
	const auto* const token = dynamic_cast<const PlayerToken*>(inEntity.AttachToken().get());
	if (token == nullptr)
	{
		engine::Log::Error("Invalid Token for: " + inEntity.ToString());
	}
	return token;
}

} // namespace

void NetHumanState::Attached()
{
	LoadTemplate();
}

void NetHumanState::LoadTemplate()
{
	const PlayerToken* const token = TokenOf(Entity());
	const auto character = token != nullptr ? token->PlayerCharacter : PlayerDefs::PlayerCharacter::Marlow;
	AssetManager::GetAssetFromResource<engine::Template>(
	    AssetManager::AssetType::Characters, "Scripted_" + std::string(engine::EnumName(character)), LODDefs::LOD::High,
	    AssetManager::Priority::Bodies, {this, &NetHumanState::OnTemplateLoaded});
}

void NetHumanState::OnTemplateLoaded(std::shared_ptr<engine::Template> inTemplate)
{
	if (inTemplate == nullptr || !Entity().IsAttached())
	{
		return;
	}
	m_Transform = inTemplate->Instantiate();
	m_Transform->SetPosition(WAITING_PLACE);
	m_IsOwner = Entity().IsOwner();
	SetupControllers();
	if (m_IsOwner)
	{
		DoOwnerStuff();
	}
	else
	{
		DoNonOwnerStuff();
	}
	NetworkingEventSupport::Link(Entity(), *m_Transform);
	const PlayerToken* const token = TokenOf(Entity());
	if (token != nullptr)
	{
		DoInitializationBasedOnToken(*token);
	}
	m_Transform->SetActive(true);
	if (token != nullptr)
	{
		DoLateInitializationBasedOnToken(*token);
		SetupBrain(*token);
	}
	if (!m_IsOwner)
	{
		OnEnemySpawnedOnClient();
		OnSPHPNormalizedChanged();
	}
	else if (GameModeAIManager* manager = GameModeAIManager::Instance())
	{
		manager->UpdateAISceneObject(Entity(), *m_Transform);
	}
	AttachRagdoll();
}

void NetHumanState::SetupControllers()
{
	m_HumanStatus = m_Transform->GetComponent<HumanStatus>();
	m_HumanGameData = m_Transform->GetComponent<HumanGameData>();
	m_HumanData = m_Transform->GetComponent<HumanData>();
	m_MaskShotHandler = m_Transform->GetComponentInChildren<MaskShotHandler>(true);
	m_WeaponManipulator =
	    m_Transform->GetComponentInChildren<Fetchwell::AssetLoading::AssetLoaders::Weapon3PVManipulatorWithLoader>(
	        true);
	SetupAnimator(m_Transform->GetComponentInChildren<engine::Animator>(true));
}

void NetHumanState::DoInitializationBasedOnToken(const PlayerToken& inToken)
{
	m_HumanGameData->SetMultiplayerTeam(inToken.Team);
	m_HumanGameData->SetMultiplayerSide(MultiplayerDefs::GetSideFromCharacter(inToken.PlayerCharacter));
	if (m_IsOwner)
	{
		m_HumanGameData->SetPlayerName(inToken.PlayerName);
		m_HumanGameData->SetSpriteIndex(inToken.PlayerIconID);
		ApplyArmor(inToken);
	}
	if (m_HumanData)
	{
		m_HumanData->SetCurrentCharacter(inToken.PlayerCharacter);
		m_HumanData->SetInventoryItemLevels(inToken.ItemLevels);
		m_HumanData->SetAbility(inToken.Ability);
	}
	SetupWeapons(inToken);
	SetupThrower(inToken);
	if (auto* abilities = m_Transform->GetComponent<AbilitySynchronizationManager>())
	{
		abilities->OnAbilityLoaded.Add(this, &NetHumanState::OnAbility3PVLoaded);
	}
	NetStateUtils::SetUpOutlineMeshes(*m_Transform, m_OutlineMeshes);
	NetStateUtils::SetLayer(*m_Transform, inToken);
}

void NetHumanState::SetupWeapons(const PlayerToken& inToken)
{
	if (!m_WeaponManipulator || inToken.WeaponData.size() < 4)
	{
		return;
	}
	m_WeaponManipulator->m_MainWeaponToUse = inToken.WeaponData[0].m_ID;
	m_WeaponManipulator->m_SecondaryWeaponToUse = inToken.WeaponData[1].m_ID;
	m_WeaponManipulator->m_ThrowableWeapon = inToken.WeaponData[3].m_ID;
	m_WeaponManipulator->m_MeleeWeaponToLoad = inToken.WeaponData[3].m_ID;
	m_WeaponManipulator->m_Mask = inToken.MaskID;
	m_WeaponManipulator->m_Armor = inToken.Armor;
	m_WeaponManipulator->m_Character = inToken.PlayerCharacter;
	m_WeaponManipulator->m_SkinIDs = inToken.SkinIDs;
	m_WeaponManipulator->OnWeaponLoaded.Add(this, &NetHumanState::HandleWeaponLoaded);
	m_WeaponManipulator->OnModelLoaded.Add(this, &NetHumanState::HandleModelLoaded);
}

void NetHumanState::SetupThrower(const PlayerToken& inToken)
{
	if (auto* thrower = m_Transform->GetComponentInChildren<ObjectThrower3PV>(true))
	{
		constexpr std::size_t THROWABLE = static_cast<std::size_t>(ClassBuild::LevelIndices::Throwable);
		thrower->SetThrowable(m_WeaponManipulator ? m_WeaponManipulator->m_ThrowableWeapon
		                                          : WeaponDefs::WeaponID::FragGrenade,
		                      inToken.ItemLevels[THROWABLE]);
	}
	else
	{
		engine::Log::Error("SetupThrower(): grenade thrower not found!!!");
	}
}

void NetHumanState::DoLateInitializationBasedOnToken(const PlayerToken& inToken)
{
	m_HumanStatus->UpdateValues(inToken.ItemLevels[0],
	                            PfGameData::GetRarity(std::string(engine::EnumName(inToken.PlayerCharacter))));
	if (m_IsOwner)
	{
		ApplyMatchStrength();
	}
	if (IndicatorManagerHUD* indicators = IndicatorManagerHUD::Instance())
	{
		indicators->CreatePlayerIndicator(*m_Transform, inToken.PlayerName,
		                                  MultiplayerDefs::GetSideFromCharacter(inToken.PlayerCharacter),
		                                  *m_HumanStatus, IndicatorManagerHUD::NAME_OF_CHARACTER);
	}
}

void NetHumanState::SetupBrain(const PlayerToken& inToken)
{
	const auto* const component = m_Transform->GetComponentInChildren<BaseBrain_Component>(true);
	if (component == nullptr || component->GetBrain() == nullptr)
	{
		return;
	}
	component->GetBrain()->Side = MultiplayerDefs::GetSideFromCharacter(inToken.PlayerCharacter);
	if (TeamAIManager* manager = TeamAIManager_Component::Instance())
	{
		manager->ChangeBrainSide(*component->GetBrain(), NetStateUtils::GetAISide(inToken.Team));
	}
	if (auto* initializer = m_Transform->GetComponent<EnemyInitializer>())
	{
		initializer->SetupEnemy(inToken.ItemLevels[0]);
	}
	m_Chest = component->GetBrain()->Memory().GetShootAtTransform();
	m_Aim = m_Transform->Forward();
}

// --- The animator ----------------------------------------------------------------------------------------------------

void NetHumanState::AttachRagdoll()
{
	if (auto* ragdoll = m_Transform->GetComponentInChildren<RagdollController>(true))
	{
		ragdoll->OnRagdollActiveChanged.Add(this, &NetHumanState::HandleRagdoll);
		HandleRagdoll(ragdoll->RagdollActive() ? RagdollController::RagdollState::Ragdolled
		                                       : RagdollController::RagdollState::Animated);
	}
}

void NetHumanState::HandleRagdoll(RagdollController::RagdollState inState)
{
	SetupAnimator(inState == RagdollController::RagdollState::Ragdolled ? nullptr : m_LastValidAnimator.Get());
}

void NetHumanState::SetupAnimator(engine::Animator* inAnimator)
{
	m_Animator = inAnimator;
	if (inAnimator == nullptr)
	{
		return;
	}
	m_LastValidAnimator = inAnimator;
	if (State() == nullptr)
	{
		return;
	}
	State()->SetAnimator(inAnimator);
	if (!Entity().IsControllerOrOwner())
	{
		// The animator of a ragdoll misses changes, such as the end of a reload.
		OnWeaponIDChanged();
		OnShootChanged();
		OnReloadChanged();
	}
}

void NetHumanState::FitReloadClip(WeaponDefs::WeaponID inWeapon)
{
	if (m_HumanData)
	{
		m_Animator->SetFloat("ReloadSpeedMultiplier",
		                     NetStateUtils::GetReloadSpeedMultiplier(inWeapon, m_HumanData->CurrentCharacter(),
		                                                             m_HumanData->CurrentCharacterLevel()));
	}
}

// On the server, too, so that its hitboxes match what clients see.
void NetHumanState::AnimateDrillUse()
{
	using PlayerAnimationDefs::POI;
	const auto current = static_cast<POI>(m_Animator->GetInteger("POI"));
	if (current == POI::None || current == POI::UsingTarget) // otherwise, the character is putting on its mask
	{
		m_Animator->SetInteger("POI", static_cast<int>(IsUsingDrill() ? POI::UsingTarget : POI::None));
	}
}

// Whether the bot places, repairs or jams a drill. That isn't replicated, but follows from the places of both.
bool NetHumanState::IsUsingDrill() const
{
	constexpr float STANDING = 0.5f; // metres a second
	const GameModeBase* const mode = GameManager::CurrentGameMode();
	const float speed = std::hypot(m_Animator->GetFloat("Speed"), m_Animator->GetFloat("Direction"));
	const bool isFighting = m_Animator->GetBool("Shoot") || m_Animator->GetInteger("Grenade") != 0;
	if (mode == nullptr || speed > STANDING || isFighting || m_HumanStatus->IsDeath())
	{
		return false;
	}
	return std::ranges::any_of(mode->ChosenDrills(), [&](const engine::Ref<Drill>& inDrill) {
		const bool isUsed = inDrill && (inDrill->State() == Drill::DrillState::Placing ||
		                                inDrill->State() == Drill::DrillState::Jamming);
		return isUsed && inDrill->GetActualStateByTarget(*m_HumanGameData, true) &&
		       inDrill->GetComponentInChildren<TargetInteraction>(true)->IsInRange(*m_HumanGameData);
	});
}

void NetHumanState::HandleWeaponLoaded(engine::SceneObject& inWeapon, WeaponDefs::WeaponID)
{
	if (auto* shooter = inWeapon.GetComponent<ShooterBase3PV>())
	{
		m_LoadedWeapons3PV.emplace_back(shooter);
	}
	OnWeaponIDChanged();
}

void NetHumanState::HandleModelLoaded(engine::SceneObject& inModel)
{
	NetStateUtils::SetUpOutlineMeshes(inModel, m_OutlineMeshes);
	if (auto* bodies = m_Transform ? m_Transform->GetComponent<AssetLoader_3pvModel>() : nullptr)
	{
		bodies->AddToOwnBody(inModel);
	}
}

void NetHumanState::Detached()
{
	// Otherwise the weapons would return to their pool without an outline.
	++m_JammerTaskID;
	NetStateUtils::ActivateOutline(m_ActiveOutlineMeshes);
	if (m_ShootingTransform)
	{
		m_ShootingTransform->Destroy();
	}
	if (!m_Transform)
	{
		return;
	}
	m_HumanStatus->OnDamageReceived.Remove(this, &NetHumanState::HandleDamage);
	if (m_MaskShotHandler)
	{
		m_MaskShotHandler->Restart();
	}
	if (IndicatorManagerHUD* indicators = IndicatorManagerHUD::Instance())
	{
		indicators->DestroyIndicator(*m_Transform);
	}
	if (auto* destroyer = m_Transform->GetComponent<CharacterDestroyer>())
	{
		destroyer->MoveUpAndDestroy();
	}
	m_Transform = nullptr;
}

// --- The server ------------------------------------------------------------------------------------------------------

void NetHumanState::DoOwnerStuff()
{
	m_HumanStatus->OnDamageReceived.Add(this, &NetHumanState::HandleDamage);
	m_NetHitboxBody = NetStateUtils::UpdateNetHitBoxes(*m_Transform);
}

void NetHumanState::ApplyArmor(const PlayerToken& inToken)
{
	const float speed = NetStateUtils::SetSPByArmor(inToken, m_HumanStatus.Get());
	if (auto* controller = m_Transform->GetComponent<HumanController>())
	{
		StandardMoveHandler::MoveParameters& parameters = controller->m_MoveParameters;
		parameters.m_StandingWalkSpeed *= speed;
		parameters.m_StandingRunSpeed *= NetStateUtils::RunSpeedModifier(inToken, speed);
	}
}

// Scales the bot's health in rookie games and on the boosted side.
void NetHumanState::ApplyMatchStrength()
{
	const std::string time = "   |   " + NetStateUtils::GetTimestampAsString();
	const auto strengthen = [&](const std::string& inReason, const std::string& inSource, float inFactor) {
		const auto log = [&](const std::string& inWhat, float inValue) {
			engine::Log::Warning("------ Is " + inReason + ", " + inWhat + ": " + std::to_string(inValue) + time);
		};
		log(inSource, inFactor);
		log("m_HumanStatus.MaximumHP before", m_HumanStatus->MaximumHP());
		m_HumanStatus->ResetHP(m_HumanStatus->MaximumHP() * inFactor);
		log("m_HumanStatus.MaximumHP after", m_HumanStatus->MaximumHP());
	};
	if (GameDefs::GameMode::IsRookieGame())
	{
		strengthen("IsRookieGame", "PfGameData.GameSettings.RookieGameHealthMult",
		           PfGameData::GameSettings.RookieGameHealthMult);
	}
	else
	{
		engine::Log::Information("------ Is not IsRookieGame" + time);
	}
	const GameModeAIManager* const manager = GameModeAIManager::Instance();
	if (manager != nullptr && m_HumanGameData->MultiplayerSide() == manager->BoostSide())
	{
		if (m_HumanData)
		{
			m_HumanData->SetEasyCasualDamageMultiplier(manager->BoostMultiplier());
		}
		strengthen("Boost", "GameModeAIManager.BoostMultiplier", manager->BoostMultiplier());
	}
}

void NetHumanState::HandleDamage(float inDamage, float, float, DestructionDefs::DamageType inType, const HitInfo* inHit,
                                 bool)
{
	NetStateUtils::SendDamageEvent(*m_Transform, &Entity(), inDamage, inType, inHit);
}

void NetHumanState::SimulateOwner()
{
	constexpr float MAX_AIM_OFFSET = 40.0f; // metres on each axis
	constexpr int MAX_SHIELD = 1000;
	IB_SoldierStateWithGrenade& state = *State();
	if (!m_Transform)
	{
		state.SetPosition(WAITING_PLACE);
		return;
	}
	state.SetPosition(m_Transform->Position());
	state.SetYaw(m_Transform->Rotation().Euler().Y);
	if (m_Animator && m_Animator->IsEnabled())
	{
		// The brain withdraws its request before the gun is loaded.
		const bool isReloading =
		    m_Animator->GetBool("Reload") || (m_WeaponManipulator && m_WeaponManipulator->IsReloading());
		if (isReloading && m_WeaponManipulator)
		{
			FitReloadClip(m_WeaponManipulator->WeaponToUse());
		}
		state.SetReload(isReloading);
		state.SetShoot(m_Animator->GetBool("Shoot"));
	}
	const bool isDead = m_HumanStatus->ActualHP() <= 0.0f;
	state.SetWeaponID(isDead || !m_WeaponManipulator ? 0 : static_cast<int>(m_WeaponManipulator->WeaponToUse()));
	state.SetSPActual(std::clamp(static_cast<int>(m_HumanStatus->ActualSP()), 0, MAX_SHIELD));
	state.SetSPMax(std::clamp(static_cast<int>(m_HumanStatus->MaximumSP()), 0, MAX_SHIELD));
	state.SetHPNormalized(engine::Clamp01(m_HumanStatus->ActualHP() / m_HumanStatus->MaximumHP()));
	state.SetIsDeath(isDead);
	if (m_NetHitboxBody)
	{
		m_NetHitboxBody->SetEnabled(!isDead); // bullets pass through the dead
		NetStateUtils::FitHitboxes(*m_NetHitboxBody, state.WeaponID());
	}

	const engine::SceneObject* const target = m_WeaponManipulator ? m_WeaponManipulator->TargetTransform() : nullptr;
	const Vector3 aim = target != nullptr ? target->Position() - m_Transform->Position() : Vector3::Zero();
	state.SetShootOffset({std::clamp(aim.X, -MAX_AIM_OFFSET, MAX_AIM_OFFSET),
	                      std::clamp(aim.Y, -MAX_AIM_OFFSET, MAX_AIM_OFFSET),
	                      std::clamp(aim.Z, -MAX_AIM_OFFSET, MAX_AIM_OFFSET)});
}
