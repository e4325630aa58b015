#include "game/net/entities/player/NetPlayerState.h"
#include "engine/render/Camera.h"

#include "engine/animation/Animator.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/net/Hitbox.h"
#include "engine/net/Network.h"
#include "engine/physics/CharacterController.h"
#include "game/ai/framework/BaseBrain_Component.h"
#include "game/ai/framework/BasicBrain.h"
#include "game/backend/title/PfGameData.h"
#include "game/characters/health/CharacterDestroyer.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/HumanUtilities.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/Extensions.h"
#include "game/defs/characters/PlayerDefs.h"
#include "game/net/entities/combat/NetStateUtils.h"
#include "game/net/entities/combat/NetworkingEventSupport.h"
#include "game/net/schema/CombatEvents.h"
#include "game/net/schema/PlayerEvents.h"
#include "game/net/schema/tokens/PlayerToken.h"
#include "game/player/control/PlayerController.h"
#include "game/server/roster/ClientInfo.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/InactivityManager.h"

using engine::Vector2;
using engine::Vector3;

namespace
{

const engine::Registration<NetPlayerState> NET_PLAYER_STATE_REGISTRATION("NetPlayerState");

constexpr auto STEP = static_cast<float>(engine::Time::SERVER_FRAME);

// How far a client may be off before it is put back, and how fast the server's body is drawn to it until then: slowly,
// or whoever lies about his place would run. His place is rounded on the way here.
constexpr float ROUNDED_DISTANCE = 0.01f;
constexpr float RESET_DISTANCE = 3.0f;
constexpr float FOLLOW_SPEED = 1.0f;
constexpr double RESET_PAUSE = 0.2;
constexpr int MAX_STEPS_AHEAD = 4;

constexpr double PAUSE_AFTER_REFUSED_COMMAND = 0.1;
constexpr double SECONDS_UNWATCHED_AFTER_RESURRECTION = 1.0;

constexpr Vector3 OUT_OF_SIGHT{0.0f, 1000.0f, 0.0f};

constexpr float DAMAGE_NUMBER_OFFSET = 1.5f;

// What the others see a player do.
constexpr int ACTION_USING = 1;
constexpr int ACTION_CARRYING = 10;

TeamAIDefs::Side PlayersSide(MultiplayerDefs::Team inTeam)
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

} // namespace

NetPlayerState::NetPlayerState() = default;
NetPlayerState::~NetPlayerState() = default;

void NetPlayerState::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ServerTemplate", &NetPlayerState::m_ServerTemplate);
	outType.Field("m_ControllerTemplate", &NetPlayerState::m_ControllerTemplate);
	outType.Field("m_NonOwnerTemplate", &NetPlayerState::m_NonOwnerTemplate);
	outType.Field("m_PoliceModel", &NetPlayerState::m_PoliceModel);
	outType.Field("m_HeisterModel", &NetPlayerState::m_HeisterModel);
	outType.Field("m_PoliceArms", &NetPlayerState::m_PoliceArms);
	outType.Field("m_HeisterArms", &NetPlayerState::m_HeisterArms);
}

// --- Life ---

void NetPlayerState::Attached()
{
	StartTask(Init());
}

engine::Task NetPlayerState::Init()
{
	// The client's body of an earlier life may still be on its way out.
	while (Entity().HasControl() && PlayerGameData::CurrentClient() != nullptr)
	{
		co_await engine::NextFrame();
	}
	const auto* token = dynamic_cast<const PlayerToken*>(Entity().AttachToken().get());
	if (token == nullptr)
	{
		engine::Log::Error("Invalid Token for: " + Entity().ToString());
		co_return;
	}
	m_Body = GetTemplate().Instantiate();
	m_PlayerController = m_Body->GetComponent<::PlayerController>();
	m_Status = m_Body->GetComponent<HumanStatus>();
	NetworkingEventSupport::Link(Entity(), *m_Body);
	SetUpIdentity(*token);
	// Whoever places the players does so later on.
	m_Body->SetPosition(Entity().IsOwner() ? OUT_OF_SIGHT : State()->Position());
	m_Body->SetActive(true);
	SetUpStrength(*token);
	m_PlayerController->SetAngle(State()->Yaw(), 0.0f);
	if (Entity().IsOwner())
	{
		SetUpOwner();
	}
	else
	{
		SetUpClient();
	}
}

const engine::Template& NetPlayerState::GetTemplate() const
{
	if (Entity().IsOwner())
	{
		return m_ServerTemplate;
	}
	return Entity().HasControl() ? m_ControllerTemplate : m_NonOwnerTemplate;
}

// Before the body wakes.
void NetPlayerState::SetUpIdentity(const PlayerToken& inToken)
{
	const std::string character(engine::EnumName(inToken.PlayerCharacter));
	m_Body->SetName("Player " + inToken.PlayerName + " (" + character + ")");
	NetStateUtils::SetLayer(*m_Body, inToken);

	auto& data = *m_Body->GetComponent<PlayerGameData>();
	data.SetMultiplayerTeam(inToken.Team);
	data.SetMultiplayerSide(MultiplayerDefs::GetSideFromCharacter(inToken.PlayerCharacter));
	data.SetPlayerName(inToken.PlayerName);
	data.SetSpriteIndex(inToken.PlayerIconID);
	m_Body->GetComponent<PlayerData_Wrapper>()->CreateInventory(inToken.PlayerCharacter, inToken.WeaponData,
	                                                            inToken.MaskID, inToken.Ability, inToken.ItemLevels,
	                                                            &inToken.SkinIDs);
}

// What depends on the build, once the body is awake.
void NetPlayerState::SetUpStrength(const PlayerToken& inToken)
{
	const float speedFactor = NetStateUtils::SetSPByArmor(inToken, m_Status.Get());
	m_PlayerController->m_Movement.m_WalkSpeed *= speedFactor;
	m_PlayerController->m_Movement.m_RunSpeed *= NetStateUtils::RunSpeedModifier(inToken, speedFactor);
	m_Status->UpdateValues(inToken.ItemLevels[0],
	                       PfGameData::GetRarity(std::string(engine::EnumName(inToken.PlayerCharacter))));
	if (const auto* brain = m_Body->GetComponentInChildren<BaseBrain_Component>())
	{
		brain->GetBrain()->Side = MultiplayerDefs::GetSideFromCharacter(inToken.PlayerCharacter);
		brain->GetBrain()->Memory().AI_ID.Side = PlayersSide(inToken.Team);
	}
}

void NetPlayerState::SetUpOwner()
{
	m_InactivityManager = std::make_unique<InactivityManager>(&Entity());
	m_Status->OnReset.Add(
	    [this] { m_ResurrectionTimestamp = engine::Time::Now() + SECONDS_UNWATCHED_AFTER_RESURRECTION; });
	m_Status->OnDamageReceived.Add(this, &NetPlayerState::HandleDamage);
	if (engine::Ref<engine::HitboxBody> hitboxes = NetStateUtils::UpdateNetHitBoxes(*m_Body))
	{
		// Shots go through the dead.
		m_Status->OnDestruction.Add(
		    [hitboxes](float, DestructionDefs::DamageType, const HitInfo*) { hitboxes->SetEnabled(false); });
		m_Status->OnReset.Add([hitboxes] { hitboxes->SetEnabled(true); });
	}
	StartTask(UpdateClient());
}

// Tells the roster of the body, first that it is on its way, then that it is there.
engine::Task NetPlayerState::UpdateClient()
{
	// Its client is given the entity only once that has been made.
	co_await engine::NextFrame();
	if (ClientManager* roster = ClientManager::Instance())
	{
		roster->UpdateClientStartCreating(&Entity(), m_Body.Get());
	}
	co_await engine::NextFrame();
	if (ClientManager* roster = ClientManager::Instance())
	{
		roster->UpdateClientSceneObject(&Entity(), m_Body.Get());
	}
}

void NetPlayerState::SetUpClient()
{
	// Only the server hurts anybody: whoever died here alone would never come back.
	m_Status->m_RemoveHPSPWhenDamaged = false;
	if (Entity().HasControl())
	{
		m_Body->GetComponent<PlayerGameData>()->SetIsPlayerReady(true);
		const auto loaded = Player_LoadedEvent::Create(engine::EventTargets::OnlyServer);
		loaded->SetSource(&Entity());
		engine::Network::Send(loaded);
		SetUpArms();
	}
	else
	{
		SetUpModel();
	}
	// A death can reach a client apart from the health that it comes with.
	for (const char* property : {"SPActual", "SPMax", "HPNormalized", "IsDeath", "IsCarryingBag", "POIAction"})
	{
		State()->AddCallback(property, this, &NetPlayerState::HandleStatusChanged);
	}
}

void NetPlayerState::SetUpModel()
{
	const bool isCop = HumanUtilities::CheckIfCop(m_Body->GetComponent<PlayerGameData>());
	m_Animator = (isCop ? m_PoliceModel : m_HeisterModel).Instantiate(m_Body.Get())->GetComponent<engine::Animator>();
}

void NetPlayerState::SetUpArms()
{
	const bool isCop = HumanUtilities::CheckIfCop(m_Body->GetComponent<PlayerGameData>());
	const engine::Template& arms = isCop ? m_PoliceArms : m_HeisterArms;
	const auto* eyes = m_Body->GetComponentInChildren<engine::Camera>(true);
	if (arms && eyes != nullptr)
	{
		arms.Instantiate(&eyes->Holder());
	}
}

void NetPlayerState::Detached()
{
	if (!m_Body)
	{
		return;
	}
	m_Status->OnDamageReceived.Remove(this, &NetPlayerState::HandleDamage);
	State()->RemoveAllCallbacks();
	m_Body->GetComponent<CharacterDestroyer>()->MoveUpAndDestroy();
}

// --- The server ---

void NetPlayerState::SimulateOwner()
{
	IB_PlayerState& state = *State();
	if (!m_Body)
	{
		return;
	}
	const auto& data = *m_Body->GetComponent<PlayerGameData>();
	state.SetSPActual(static_cast<int>(m_Status->ActualSP()));
	state.SetSPMax(static_cast<int>(m_Status->MaximumSP()));
	state.SetHPNormalized(engine::Clamp01(m_Status->ActualHP() / m_Status->MaximumHP()));
	state.SetIsDeath(m_Status->IsDeath());
	state.SetPitch(m_PlayerController->GetPitch());
	state.SetYaw(m_PlayerController->GetYaw());
	state.SetPosition(m_Body->Position());
	state.SetIsCarryingBag(data.IsCarryingBag());
	const int action = data.IsCarryingBag() ? ACTION_CARRYING : 0;
	state.SetPOIAction(data.IsUsingTarget() ? ACTION_USING : action);
}

void NetPlayerState::ExecuteCommand(engine::NetCommand& inCommand, bool inIsReset)
{
	auto* command = dynamic_cast<B_PlayerMoveCommand*>(&inCommand);
	// The client does not go back to what the server answers.
	if (inIsReset || command == nullptr || !m_Body)
	{
		return;
	}
	const IB_PlayerMoveCommandInput& input = command->Input();
	InactivityCheck(input);
	m_Move = {input.MoveAxisHorizontal(), input.MoveAxisVertical()};
	m_IsSprinting = input.Sprint();
	if (!m_Status->IsDeath())
	{
		m_PlayerController->SetAngle(input.Yaw(), input.Pitch());
		if (m_StepsAhead == 0)
		{
			Walk(m_Move, m_IsSprinting);
		}
		ServerFollowClient(input);
	}
	m_StepsAhead = std::max(m_StepsAhead - 1, 0);
	auto& data = *m_Body->GetComponent<PlayerGameData>();
	data.SetIsUsing(input.Using() && !m_Status->IsDeath());
	// What this player sees of the others, and so shoots at.
	data.ClientInfo()->m_ServerFrame = inCommand.ServerFrame();

	IB_PlayerMoveCommandResult& result = command->Result();
	result.SetPosition(m_Body->Position());
	result.SetYaw(m_PlayerController->GetYaw());
	result.SetTimeStamp(input.TimeStamp());
}

void NetPlayerState::InactivityCheck(const IB_PlayerMoveCommandInput& inInput)
{
	if (m_InactivityManager == nullptr)
	{
		return;
	}
	if (!m_Status->IsDeath() && engine::Time::Now() > m_ResurrectionTimestamp)
	{
		m_InactivityManager->InactivityCheck(inInput);
	}
	else
	{
		m_InactivityManager->UpdateData(inInput);
	}
}

void NetPlayerState::MissingCommand()
{
	// Most late commands are only one or two steps late. Waiting for them would make the body halt and jump for all
	// who look at it.
	if (m_Body && !m_Status->IsDeath() && m_StepsAhead < MAX_STEPS_AHEAD)
	{
		++m_StepsAhead;
		Walk(m_Move, m_IsSprinting);
	}
}

void NetPlayerState::ServerFollowClient(const IB_PlayerMoveCommandInput& inInput)
{
	const Vector3 offset = inInput.ControllerPosition() - m_Body->Position();
	const float distance = offset.Length();
	if (distance < ROUNDED_DISTANCE)
	{
		return;
	}
	if (distance < RESET_DISTANCE)
	{
		m_Body->GetComponent<engine::CharacterController>()->Move(engine::ClampLength(offset, FOLLOW_SPEED * STEP));
	}
	else if (engine::Time::Now() >= m_NextReset)
	{
		SendReset(false);
	}
}

void NetPlayerState::SendReset(bool inWithRotation)
{
	m_NextReset = engine::Time::Now() + RESET_PAUSE;
	const auto reset = Player_ResetEvent::Create(&Entity(), engine::EventTargets::EntityOnlyController);
	reset->SetPosition(m_Body->Position());
	reset->SetResetRotation(inWithRotation);
	reset->SetYaw(m_PlayerController->GetYaw());
	engine::Network::Send(reset);
}

void NetPlayerState::ResetYawPitch(float inYaw, float inPitch)
{
	m_Move = {};
	m_PlayerController->ControllerMove()->ForceStop();
	m_PlayerController->SetAngle(inYaw, inPitch);
	SendReset(true);
}

void NetPlayerState::HandleDamage(float inDamage, float, float, DestructionDefs::DamageType inType,
                                  const HitInfo* inHit, bool)
{
	NetStateUtils::SendDamageEvent(*m_Body, &Entity(), inDamage, inType, inHit);
}

void NetPlayerState::HandleLoadedEvent(Player_LoadedEvent&)
{
	m_IsPlayerLoaded = true;
}

// --- The client that controls it ---

void NetPlayerState::SimulateController()
{
	if (!m_Body)
	{
		return;
	}
	if (!m_Steering)
	{
		m_Steering = engine::FindComponent<BodySteering>();
	}
	BodyWish wish;
	wish.Yaw = m_PlayerController->GetYaw();
	if (m_Steering && !m_Status->IsDeath())
	{
		wish = m_Steering->Steer(*m_Body);
		m_PlayerController->SetAngle(wish.Yaw, wish.Pitch);
	}
	Walk(wish.Move, wish.IsSprinting);
	if (engine::Time::Now() >= m_NextCommand)
	{
		QueueCommand(wish);
	}
}

void NetPlayerState::Walk(const Vector2& inMove, bool inIsSprinting)
{
	m_PlayerController->ControllerMove()->ToggleSprint(inIsSprinting);
	m_PlayerController->ControllerMove()->UpdateInternal(STEP, inMove, Vector3::Zero());
}

void NetPlayerState::QueueCommand(const BodyWish& inWish)
{
	const auto input = B_PlayerMoveCommand::Create();
	input->SetMoveAxisVertical(inWish.Move.Y);
	input->SetMoveAxisHorizontal(inWish.Move.X);
	input->SetYaw(m_PlayerController->GetYaw());
	input->SetPitch(m_PlayerController->GetPitch());
	input->SetCrouch(inWish.IsCrouching);
	input->SetSprint(inWish.IsSprinting);
	input->SetShoot(inWish.IsShooting);
	input->SetControllerPosition(m_Body->Position());
	input->SetDistance(NetStateUtils::GetDistance(*m_Body->GetComponent<PlayerGameData>()));
	input->SetUsing(inWish.IsUsing);
	input->SetTimeStamp(static_cast<float>(engine::Time::Now()));
	if (!Entity().QueueInput(*input))
	{
		m_NextCommand = engine::Time::Now() + PAUSE_AFTER_REFUSED_COMMAND;
	}
}

void NetPlayerState::HandleResetEvent(Player_ResetEvent& inEvent)
{
	if (!m_Body)
	{
		return;
	}
	m_Body->SetPosition(inEvent.Position());
	m_PlayerController->ControllerMove()->ForceStop();
	if (inEvent.ResetRotation())
	{
		m_PlayerController->SetAngle(inEvent.Yaw(), 0.0f);
	}
}

// --- All clients ---

void NetPlayerState::HandleUpdate()
{
	if (!m_Body || !Entity().IsAttached() || Entity().IsControllerOrOwner())
	{
		return;
	}
	const float way = engine::Distance(m_Body->Position(), State()->Position());
	m_Body->SetPosition(State()->Position());
	m_PlayerController->SetAngle(State()->Yaw(), State()->Pitch());
	if (m_Animator)
	{
		m_Animator->SetFloat("Speed", way / engine::Time::Delta());
	}
}

void NetPlayerState::HandleStatusChanged()
{
	const bool isLocal = Entity().HasControl();
	m_Body->GetComponent<PlayerGameData>()->SetIsCarryingBag(State()->IsCarryingBag());
	if (m_Animator)
	{
		m_Animator->SetInteger("POI", State()->POIAction());
		m_Animator->SetBool("Death", State()->IsDeath());
		if (engine::SceneObject* bag = TransformUtilities::FindDeepChild(m_Animator->Holder(), "LootBag"))
		{
			bag->SetActive(State()->IsCarryingBag());
		}
	}
	NetStateUtils::HandleSPHPChange(*State(), *m_Status, nullptr,
	                                m_Body->GetComponent<PlayerData_Wrapper>()->CurrentCharacter(), *m_Body, isLocal);
}

void NetPlayerState::HandleDamageEvent(Player_DamageEvent& inEvent)
{
	if (!m_Body)
	{
		return;
	}
	const Vector3 point = m_Body->Position() + inEvent.Offset();
	const Vector3 normal = inEvent.Offset().Normalized();
	BasicBrain* attacker = NetworkingEventSupport::GetBrainFromNetEntity(inEvent.Source().Get());
	if (Entity().HasControl() && attacker != nullptr)
	{
		// The server has taken the health already: this only tells the client's own listeners where it came from.
		const HitInfo hit(attacker, attacker->Memory().RootTransform.Get(), point,
		                  inEvent.SourceDirection().Normalized(), normal, WeaponDefs::WeaponID::Error);
		m_Status->DoDamage(0.0f, DestructionDefs::DamageType::Script, &hit);
	}
	NetStateUtils::CreateDamageIndicator(*m_Body, *m_Status, inEvent, point, DAMAGE_NUMBER_OFFSET);
	NetStateUtils::CreateEffects(*m_Status, inEvent, point, engine::Quaternion::LookRotation(normal),
	                             Entity().HasControl());
}
