#include "game/net/entities/player/NetPlayerState.h"

#include "engine/animation/Animator.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/physics/CharacterController.h"
#include "game/ai/framework/BaseBrain_Component.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/backend/title/PfGameData.h"
#include "game/characters/appearance/MaskShotHandler.h"
#include "game/characters/appearance/OutlineMesh.h"
#include "game/characters/appearance/Outlines.h"
#include "game/characters/health/CharacterDestroyer.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/characters/PlayerDefs.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItemDescription.h"
#include "game/hud/markers/IndicatorManagerHUD.h"
#include "game/net/entities/combat/NetBody.h"
#include "game/net/entities/combat/NetDamage.h"
#include "game/net/entities/player/NetPlayerController.h"
#include "game/net/entities/player/NetPlayerProxy.h"
#include "game/net/entities/player/NetPlayerServer.h"
#include "game/net/schema/CombatEvents.h"
#include "game/net/schema/PlayerEvents.h"
#include "game/net/schema/tokens/PlayerToken.h"
#include "game/player/camera/CameraController.h"
#include "game/player/control/PlayerController.h"
#include "game/player/viewmodel/AssetLoader_Weapon.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "game/presentation/cameras/CameraProfileManager.h"

using engine::Vector3;
using Fetchwell::AssetLoading::AssetLoaders::AssetLoader_Weapon;

namespace
{

const engine::Registration<NetPlayerState> NET_PLAYER_STATE_REGISTRATION("NetPlayerState");

constexpr Vector3 PARKING_PLACE{0.0f, 1000.0f, 0.0f};
constexpr float DAMAGE_NUMBER_OFFSET = 1.5f;
constexpr double TURN_SECONDS = 0.4;

AssetLoader_Weapon* LoaderOf(const NetPlayerBody& inBody)
{
	return inBody.Root->GetComponentInChildren<AssetLoader_Weapon>(true);
}

} // namespace

TeamAIDefs::Side NetPlayerStateUtilities::GetTeam(MultiplayerDefs::Team inTeam)
{
	switch (inTeam)
	{
	case MultiplayerDefs::Team::Team1:
		return TeamAIDefs::Side::Team1;
	case MultiplayerDefs::Team::Team2:
		return TeamAIDefs::Side::Team2;
	default:
		return TeamAIDefs::Side::Neutral;
	}
}

NetPlayerState::NetPlayerState() = default;
NetPlayerState::~NetPlayerState() = default;

void NetPlayerState::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ServerTemplate", &NetPlayerState::m_ServerTemplate);
	outType.Field("m_ControllerTemplate", &NetPlayerState::m_ControllerTemplate);
	outType.Field("m_NonOwnerTemplate", &NetPlayerState::m_NonOwnerTemplate);
}

// --- Creation ---

void NetPlayerState::Attached()
{
	m_Body.Weapon.SetOwnerEntity(&Entity());
	m_Role = MakeRole();
	StartTask(Init());
}

std::unique_ptr<NetPlayerRole> NetPlayerState::MakeRole()
{
	if (Entity().IsOwner())
	{
		return std::make_unique<NetPlayerServer>(*this);
	}
	if (Entity().IsController())
	{
		return std::make_unique<NetPlayerController>(*this);
	}
	return std::make_unique<NetPlayerProxy>(*this);
}

const engine::Template& NetPlayerState::GetTemplate() const
{
	if (Entity().IsOwner())
	{
		return m_ServerTemplate;
	}
	return Entity().IsController() ? m_ControllerTemplate : m_NonOwnerTemplate;
}

engine::Task NetPlayerState::Init()
{
	// The client's previous body may still exist.
	while (Entity().IsController() && PlayerGameData::CurrentClient() != nullptr)
	{
		co_await engine::NextFrame();
	}
	const auto* token = dynamic_cast<const PlayerToken*>(Entity().AttachToken().get());
	if (token == nullptr)
	{
		engine::Log::Error("Invalid Token for: " + Entity().ToString());
		co_return;
	}
	// The server may have placed the character before a slow client creates it: its camera is on from the first frame.
	m_Body.Root = GetTemplate().Instantiate(Entity().IsOwner() ? PARKING_PLACE : State()->Position(),
	                                        engine::Quaternion::FromAxis(State()->Yaw(), Vector3::Up()));
	SetupControllers();
	m_Role->SetUp();
	NetworkingEventSupport::Link(Entity(), *m_Body.Root);
	DoInitializationBasedOnTokenBasic(*token);
	m_Body.Root->SetActive(true);
	DoInitializationBasedOnTokenCommon(*token);
	m_Role->Begin(*token);
}

void NetPlayerState::SetupControllers()
{
	const engine::SceneObject& root = *m_Body.Root;
	m_Body.Controller = root.GetComponent<::PlayerController>();
	m_Body.Capsule = root.GetComponent<engine::CharacterController>();
	m_Body.GameData = root.GetComponent<PlayerGameData>();
	m_Body.Status = root.GetComponent<HumanStatus>();
	m_Body.Mask = root.GetComponent<MaskShotHandler>();
	if (m_Body.Controller)
	{
		m_BodySubscriptions.Add(m_Body.Controller->OnPlaced, this, &NetPlayerState::ResetYawPitch);
	}
	else
	{
		// A body with a PlayerController gets these from it.
		m_Body.GameData->SetHumanTransform(*m_Body.Root);
		m_Body.GameData->SetHumanState(m_Body.Status);
	}
	if (AssetLoader_Weapon* loader = LoaderOf(m_Body))
	{
		m_BodySubscriptions.Add(loader->OnCameraLoaded, this, &NetPlayerState::OnCameraFPVLoaded);
		m_BodySubscriptions.Add(loader->OnAllWeaponsLoaded, this, &NetPlayerState::OnAllWeaponsLoaded);
	}
	m_Body.Selector = root.GetComponentInChildren<WeaponSelector>(true);
	if (m_Body.Selector)
	{
		m_BodySubscriptions.Add(m_Body.Selector->OnWeaponSelected, this,
		                        &NetPlayerState::WeaponSelectorOnWeaponSelected);
		WeaponSelectorOnWeaponSelected(m_Body.Selector->GetCurrentWeaponController());
	}
	if (!Entity().IsOwner())
	{
		// Only the server decides about health and death: a player who died on this client alone would never respawn.
		for (const char* property : {"SPActual", "SPMax", "HPNormalized", "IsDeath"})
		{
			State()->AddCallback(property, this, &NetPlayerState::OnSPHPNormalizedChanged);
		}
		State()->AddCallback("IsCarryingBag", this, &NetPlayerState::OnIsCarryingBagChanged);
	}
}

// Identity and inventory. Call it before the body is activated.
void NetPlayerState::DoInitializationBasedOnTokenBasic(const PlayerToken& inToken)
{
	PlayerGameData& data = *m_Body.GameData;
	data.SetMultiplayerTeam(inToken.Team);
	data.SetMultiplayerSide(MultiplayerDefs::GetSideFromCharacter(inToken.PlayerCharacter));
	data.SetPlayerName(inToken.PlayerName);
	data.SetSpriteIndex(inToken.PlayerIconID);
	if (auto* const brain = m_Body.Root->GetComponentInChildren<BaseBrain_Component>(true))
	{
		brain->SetSide(NetPlayerStateUtilities::GetTeam(inToken.Team));
	}
	if (Entity().IsOwner())
	{
		engine::Log::Warning(
		    "DoInitializationBasedOnTokenForOwner: " + std::string(engine::EnumName(inToken.PlayerCharacter)) + "|" +
		    std::string(engine::EnumName(data.MultiplayerSide())));
	}
	if (Entity().IsController())
	{
		// The server's values for the weapons are authoritative.
		const auto& descriptions = ItemFactory::Weapons::GetWeaponItemDescriptions();
		for (const WeaponDataHolder& weapon : inToken.WeaponData)
		{
			if (const auto found = descriptions.find(weapon.m_ID); found != descriptions.end())
			{
				found->second->m_MagazineCapacity = weapon.m_MagazineCapacity;
				found->second->m_MaxAmmoCapacity = weapon.m_MaxAmmoCapacity;
				found->second->m_AccuracyMultiplier = weapon.m_Accuracy;
			}
		}
	}
	if (auto* inventory = m_Body.Root->GetComponent<PlayerData_Wrapper>())
	{
		inventory->CreateInventory(inToken.PlayerCharacter, inToken.WeaponData, inToken.MaskID, inToken.Ability,
		                           inToken.ItemLevels, &inToken.SkinIDs);
	}
	NetStateUtils::SetLayer(*m_Body.Root, inToken);
}

// Health, armour and speed. Call it after the body was activated.
void NetPlayerState::DoInitializationBasedOnTokenCommon(const PlayerToken& inToken)
{
	const std::string character(engine::EnumName(inToken.PlayerCharacter));
	const MultiplayerDefs::Side side = MultiplayerDefs::GetSideFromCharacter(inToken.PlayerCharacter);
	SetArmorParameters(inToken);
	m_Body.Root->SetName("Player " + inToken.PlayerName + " (" + character + ")");
	m_Body.Status->UpdateValues(inToken.ItemLevels[0], PfGameData::GetRarity(character));
	m_Body.Status->m_RemoveHPSPWhenDamaged = Entity().IsOwner();
	IndicatorManagerHUD* indicators = Entity().IsControlled() ? nullptr : IndicatorManagerHUD::Instance();
	if (indicators != nullptr && !Entity().IsOwner())
	{
		indicators->CreatePlayerIndicator(*m_Body.Root, inToken.PlayerName, side, *m_Body.Status,
		                                  IndicatorManagerHUD::NAME_OF_CHARACTER);
	}
	if (const auto* brain = m_Body.Root->GetComponentInChildren<BaseBrain_Component>())
	{
		brain->GetBrain()->Side = side;
		const TeamAIDefs::Side team = NetPlayerStateUtilities::GetTeam(inToken.Team);
		if (TeamAIManager* all = TeamAIManager_Component::Instance())
		{
			all->ChangeBrainSide(*brain->GetBrain(), team);
		}
		else
		{
			brain->GetBrain()->Memory().AI_ID.Side = team;
		}
	}
}

void NetPlayerState::SetArmorParameters(const PlayerToken& inToken)
{
	const float speedFactor = NetStateUtils::SetSPByArmor(inToken, m_Body.Status.Get());
	if (m_Body.Controller)
	{
		m_Body.Controller->m_Movement.m_WalkSpeed *= speedFactor;
		m_Body.Controller->m_Movement.m_RunSpeed *= NetStateUtils::RunSpeedModifier(inToken, speedFactor);
	}
}

void NetPlayerState::OnCameraFPVLoaded(engine::SceneObject& inCameraHolder, engine::SceneObject&)
{
	m_Body.Camera = inCameraHolder.GetComponentInParents<CameraController>();
	SetupAnimator(inCameraHolder.GetComponentInParents<engine::Animator>());
	m_Role->HandleCameraLoaded();
}

void NetPlayerState::OnAllWeaponsLoaded()
{
	m_Role->HandleWeaponsLoaded();
}

void NetPlayerState::WeaponSelectorOnWeaponSelected(WeaponController* inController)
{
	m_Body.Weapon.Take(inController);
}

void NetPlayerState::SetupAnimator(engine::Animator* inAnimator)
{
	m_Animator = inAnimator;
	if (inAnimator == nullptr)
	{
		return;
	}
	State()->SetAnimator(inAnimator);
	m_Role->ForceUpdateAnimatorValues();
	if (Entity().IsOwner())
	{
		inAnimator->SetCulling(engine::Animator::CullingMode::AlwaysAnimate);
	}
	inAnimator->SetInteger("Grenade", 0);
}

// --- Destruction ---

void NetPlayerState::Detached()
{
	if (!m_Body.Root)
	{
		return;
	}
	if (Entity().IsController() && CameraProfileManagerBase::Instance() != nullptr)
	{
		CameraProfileManagerBase::Instance()->ActivateCamera(CameraProfileManagerBase::CameraType::CutScene);
	}
	m_BodySubscriptions.End();
	m_Role->End();
	State()->RemoveAllCallbacks();
	m_Body.Weapon.Release();
	if (m_Body.Mask)
	{
		m_Body.Mask->Restart();
	}
	if (IndicatorManagerHUD* indicators = IndicatorManagerHUD::Instance())
	{
		indicators->DestroyIndicator(*m_Body.Root);
	}
	if (auto* destroyer = m_Body.Root->GetComponent<CharacterDestroyer>())
	{
		destroyer->MoveUpAndDestroy();
	}
}

// --- Updates ---

void NetPlayerState::HandleUpdate()
{
	if (m_Body.Root && Entity().IsAttached())
	{
		m_Role->HandleUpdate();
	}
}

void NetPlayerState::HandlePhysicsStep()
{
	if (m_Body.Root && Entity().IsAttached())
	{
		m_Role->HandlePhysicsStep();
	}
}

void NetPlayerState::SimulateOwner()
{
	if (m_Body.Root)
	{
		m_Role->PublishState();
	}
	else
	{
		State()->SetPosition(PARKING_PLACE);
	}
}

void NetPlayerState::SimulateController()
{
	if (m_Body.Root)
	{
		m_Role->QueueCommand();
	}
}

void NetPlayerState::ExecuteCommand(engine::NetCommand& inCommand, bool inIsReset)
{
	auto* command = dynamic_cast<B_PlayerMoveCommand*>(&inCommand);
	if (command == nullptr)
	{
		engine::Log::Error("Incorrect Command!");
		return;
	}
	if (m_Body.Root)
	{
		inIsReset ? m_Role->HandleResult(*command) : m_Role->Execute(*command);
	}
}

void NetPlayerState::ResetYawPitch(float inYaw, float inPitch)
{
	m_Role->ResetYawPitch(inYaw, inPitch);
}

// --- Shield and health, on clients ---

void NetPlayerState::OnSPHPNormalizedChanged()
{
	m_Role->Handle3PVSendingToSky();
	NetStateUtils::HandleSPHPChange(*State(), *m_Body.Status, m_Body.Mask.Get(),
	                                m_Body.Root->GetComponent<PlayerData_Wrapper>()->CurrentCharacter(), *m_Body.Root,
	                                Entity().IsController());
	if (m_Animator)
	{
		m_Animator->SetBool("Death", State()->IsDeath());
	}
}

void NetPlayerState::OnIsCarryingBagChanged()
{
	m_Body.GameData->SetIsCarryingBag(State()->IsCarryingBag());
}

// --- Events ---

void NetPlayerState::HandleBulletEvent(CreateBulletEvent& inEvent)
{
	if (m_Body.Root)
	{
		m_Role->HandleBulletEvent(inEvent);
	}
}

void NetPlayerState::HandleReloadEvent(Player_ReloadRequest& inEvent)
{
	if (m_Body.Root)
	{
		m_Role->HandleReloadEvent(inEvent);
	}
}

void NetPlayerState::HandleResetEvent(Player_ResetEvent& inEvent)
{
	m_Role->HandleResetEvent(inEvent);
}

void NetPlayerState::HandleDamageEvent(Player_DamageEvent& inEvent)
{
	if (!m_Body.Root)
	{
		return;
	}
	const Vector3 point = m_Body.Root->Position() + inEvent.Offset();
	const Vector3 normal = inEvent.Offset().Normalized();
	BasicBrain* attacker = NetworkingEventSupport::GetBrainFromNetEntity(inEvent.Source().Get());
	if (Entity().IsController())
	{
		// The server has already applied the damage. This only tells the client's own listeners about its source, if it
		// has one.
		const HitInfo hit(attacker, attacker != nullptr ? attacker->Memory().RootTransform.Get() : nullptr, point,
		                  inEvent.SourceDirection().Normalized(), normal, WeaponDefs::WeaponID::Error);
		m_Body.Status->DoDamage(0.0f, DestructionDefs::DamageType::Script, &hit);
	}
	NetStateUtils::CreateDamageIndicator(*m_Body.Root, inEvent, point, DAMAGE_NUMBER_OFFSET);
	NetStateUtils::CreateEffects(*m_Body.Status, inEvent, point, engine::Quaternion::LookRotation(normal),
	                             Entity().IsController());
	NetStateUtils::RecordDamageEvent(*m_Body.Status, inEvent);
	if (m_Body.Mask)
	{
		State()->IsDeath() ? m_Body.Mask->HandleDamageEvent(inEvent) : m_Body.Mask->CheckHeadShot(inEvent);
	}
}

void NetPlayerState::HandleFlashEvent(Player_FlashEvent& inEvent)
{
	if (!Entity().IsController())
	{
		StartTask(NetStateUtils::HandleFlash(inEvent.Duration(), m_Animator, m_Flashes));
	}
}

// Searches again, because masks, armour and weapons come and go, each with its own outline.
void NetPlayerState::FindOutlines()
{
	if (PlayerObject() != nullptr)
	{
		NetStateUtils::SetUpOutlineMeshes(*PlayerObject(), m_OutlineMeshes);
	}
}

void NetPlayerState::HandleInvulnerabilityEvent(Player_InvulnerabilityEvent& inEvent)
{
	m_Role->SetInvulnerability(inEvent.IsActive());
}

void NetPlayerState::OutlineInvulnerability(bool inIsActive)
{
	FindOutlines();
	for (const engine::Ref<OutlineMesh>& mesh : m_OutlineMeshes)
	{
		if (mesh)
		{
			mesh->SetInvulnerability(inIsActive);
		}
	}
}

void NetPlayerState::HandleJammerEvent(Player_JammerEvent& inEvent)
{
	StartTask(NetStateUtils::HideOutlines(PlayerObject(), m_ActiveOutlineMeshes, inEvent.Duration(), m_JammerTaskID));
}

void NetPlayerState::HandleTurnEvent(Player_TurnEvent& inEvent)
{
	if (m_Body.Root)
	{
		StartTask(HandleTurn(inEvent.Direction()));
	}
}

engine::Task NetPlayerState::HandleTurn(int inDirection)
{
	if (m_Animator)
	{
		m_Animator->SetInteger("Turn", inDirection);
	}
	co_await engine::Seconds(TURN_SECONDS);
	if (m_Animator)
	{
		m_Animator->SetInteger("Turn", 0);
	}
}
