/*
 * Runs abilities that cost power and begin with a gesture of the free hand. StartAbilityTask leads
 * through a use: gesture and first sound, then light and particles as tasks of their own, then the
 * main task of the derived class, and finally EndUse. The effect tasks compare their task ID with
 * the current one, so that those of an outdated use stop. The selected weapon decides which
 * animator plays the gesture and which hand shows the effects, so the selector is followed while
 * the ability is enabled. For projectiles, the main task deploys an object where there is
 * authority to do so.
 */
#include "game/abilities/runtime/AbilityWithHandAnimation.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/net/NetEntity.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "game/abilities/deployables/ProjectileBase.h"
#include "game/abilities/runtime/AssetLoader_Abilities.h"
#include "game/ai/framework/DistanceInfo.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/perception/HearEngine.h"
#include "game/backend/title/PfGameData.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/Extensions.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/fx/audio/AudioMixerController.h"
#include "game/match/modes/GameModeBase.h"
#include "game/net/schema/tokens/AbilityToken.h"
#include "game/player/camera/AimPointUpdater.h"
#include "game/player/viewmodel/WeaponAnimatorBase.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponMaterialFOVSetter.h"
#include "game/player/viewmodel/WeaponSelector.h"

#include <algorithm>

using engine::SceneObject;
using engine::Vector3;
using Fetchwell::AssetLoading::AssetLoaders::AssetLoader_Abilities;
using ReactionDefs::AnimatorStateProgress;
using TimeManipulation::TimedObjectNotCompensate;

namespace
{

// Only AbilityHeal is registered here; the other classes serve as its bases.
const engine::Registration<AbilityHeal> HEAL_REGISTRATION("AbilityHeal");

constexpr float POWER_COST_MULTIPLIER = 1.05f;
// Seconds that EndGesture waits for the animator to report the beginning of the gesture.
constexpr float MAX_WAIT_FOR_GESTURE = 0.5f;
constexpr float TIME_TO_START = 0.01f;
constexpr float PARTICLE_DEPTH = 0.05f;
constexpr float PARTICLE_OVERLAP = 0.2f;
constexpr float LAUNCH_SECONDS = 2.0f;
// Cosines of the angle to the view direction, and the maximum distance (metres) of targets at the side.
constexpr float STRAIGHT_AHEAD = 0.8f;
constexpr float ASIDE = 0.5f;
constexpr float REACH_ASIDE = 3.0f;

engine::Task Nothing()
{
	co_return;
}

} // namespace

// --- Paid with power ---

void AbilityUsableWithRecast::SetupAbility(::AbilityType inType)
{
	AbilityBase::SetupAbility(inType);
	const int level = PlayerData() != nullptr ? PlayerData()->CurrentCharacterLevel() : 1;
	// The base cost of 1 is scaled by level and rarity, with level 1 if there is no player data.
	// It is computed only here, so a new level changes the cost at the next setup.
	m_PowerCost = LevelStats::GetAbilityStat(level, 1.0f, POWER_COST_MULTIPLIER,
	                                         PfGameData::GetRarity(std::string(engine::EnumName(inType))));
}

bool AbilityUsableWithRecast::CanBeAbilityUsed() const
{
	const PlayerStatus* status = PlayerGameData() != nullptr ? PlayerGameData()->PlayerState() : nullptr;
	return status != nullptr && status->ActualPower() >= m_PowerCost && AbilityBase::CanBeAbilityUsed();
}

// Call it only after CanBeAbilityUsed has agreed: neither the status nor the remaining power is
// tested here.
void AbilityUsableWithRecast::TakeResources()
{
	PlayerStatus& status = *PlayerGameData()->PlayerState();
	status.SetPower(status.ActualPower() - m_PowerCost);
}

// --- A gesture of the hand ---

void AbilityUsableWithHandAnimation::Describe(engine::TypeDescription& outType)
{
	AbilityBase::Describe(outType);
	outType.Field("m_AbilityStart", &AbilityUsableWithHandAnimation::m_AbilityStart);
	outType.Field("m_AbilityExecute", &AbilityUsableWithHandAnimation::m_AbilityExecute);
	outType.Field("m_AbilityStartDurationOffset", &AbilityUsableWithHandAnimation::m_AbilityStartDurationOffset);
	outType.Field("m_HandParticle1", &AbilityUsableWithHandAnimation::m_HandParticle1);
	outType.Field("m_HandParticle2", &AbilityUsableWithHandAnimation::m_HandParticle2);
	outType.Field("m_LightColor", &AbilityUsableWithHandAnimation::m_LightColor);
	outType.Field("m_HandAnimation", &AbilityUsableWithHandAnimation::m_HandAnimation);
}

void AbilityUsableWithHandAnimation::HandleCreated()
{
	AbilityUsableWithRecast::HandleCreated();
	// Each particle is created once, hidden, and then reused: a use moves it into the hand and
	// shows it. An empty template gives nullptr, which the later steps accept.
	const auto prepare = [this](const engine::Template& inTemplate) -> SceneObject* {
		SceneObject* particle = inTemplate ? inTemplate.Instantiate(&Holder()) : nullptr;
		if (particle != nullptr)
		{
			particle->SetActive(false);
			// Rendered with the field of view of the hands.
			particle->AddComponent<WeaponMaterialFOVSetter>();
		}
		return particle;
	};
	m_Particle1 = prepare(m_HandParticle1);
	m_Particle2 = prepare(m_HandParticle2);
	const auto* loader = GetComponentInParents<AssetLoader_Abilities>();
	// Without a selector no animator is followed and no hands are collected, so a use goes on
	// without gesture, light and particles.
	m_WeaponSelector = loader != nullptr ? loader->Selector() : nullptr;
	m_AudioSource = GetComponent<engine::AudioSource>();
}

void AbilityUsableWithHandAnimation::HandleEnabled()
{
	AbilityUsableWithRecast::HandleEnabled();
	RegisterSelector();
	if (PlayerStatus* status = OwnStatus())
	{
		Listen(status->OnDestruction, &AbilityUsableWithHandAnimation::HandleDeath);
	}
}

void AbilityUsableWithHandAnimation::HandleStarted()
{
	if (!m_WeaponSelector)
	{
		return;
	}
	// Several hands below the selector can have this name. All of them are kept, and FindHand
	// picks the active one at each use.
	for (SceneObject* hand :
	     Extensions::GetSceneObjectsInChildren(m_WeaponSelector->Holder(), "LeftHandMiddle1", false, true))
	{
		m_LeftHands.emplace_back(hand);
	}
	for (SceneObject* hand :
	     Extensions::GetSceneObjectsInChildren(m_WeaponSelector->Holder(), "RightHandMiddle1", false, true))
	{
		m_RightHands.emplace_back(hand);
	}
}

void AbilityUsableWithHandAnimation::HandleDisabled()
{
	AbilityUsableWithRecast::HandleDisabled();
	// The subscription ends before the animator is released, so that no selection can attach
	// another one in between. It must be empty afterwards, or RegisterSelector would skip the
	// current weapon when the ability is enabled again.
	m_SelectorSubscription.End();
	FollowAnimator(nullptr);
	// This is also reached when no use is running, so overrides of EndUse must cope with having
	// nothing to undo.
	EndUse();
}

void AbilityUsableWithHandAnimation::HandleDestroyed()
{
	// A use moves the particles below a hand, outside this object, so they are destroyed
	// explicitly.
	for (const engine::Ref<SceneObject>& particle : {m_Particle1, m_Particle2})
	{
		if (particle)
		{
			particle->Destroy();
		}
	}
}

PlayerStatus* AbilityUsableWithHandAnimation::OwnStatus() const
{
	return PlayerGameData() != nullptr ? PlayerGameData()->PlayerState() : nullptr;
}

bool AbilityUsableWithHandAnimation::CanBeAbilityUsed() const
{
	const bool hasSomethingInHand =
	    PlayerGameData() != nullptr && PlayerGameData()->CurrentWeapon() != WeaponDefs::WeaponID::Hands;
	return hasSomethingInHand && AbilityUsableWithRecast::CanBeAbilityUsed();
}

float AbilityUsableWithHandAnimation::GetStartDuration(Gesture inGesture, float inOffset)
{
	switch (inGesture)
	{
	case Gesture::LeftHandCloseThenOpen:
		return inOffset + 1.2f;
	case Gesture::LeftHandXXX:
		return inOffset + 1.3f;
	case Gesture::LeftHandQuickOpen:
	case Gesture::LeftHandPush:
	case Gesture::LeftHandPull:
	case Gesture::LeftHandQuickClose:
		return inOffset + 0.5f;
	default:
		return 0.1f;
	}
}

bool AbilityUsableWithHandAnimation::IsBrainValid(const Vector3& inPosition, const Vector3& inForward,
                                                  DistanceInfo& inInfo)
{
	const BasicBrain* brain = inInfo.Brain();
	const SceneObject* root = brain != nullptr ? brain->Memory().RootTransform.Get() : nullptr;
	const float cosine =
	    root != nullptr ? engine::Dot(inForward.Normalized(), (root->Position() - inPosition).Normalized()) : 0.0f;
	// A character 30 degrees aside (cosine 0.87) is accepted at any distance, one at 50 degrees
	// (0.64) only within 3 metres, and one at 70 degrees (0.34) not at all. Without a body the
	// cosine is 0, which is refused too. The distances are compared as squares, so the limit is 9.
	return cosine >= STRAIGHT_AHEAD || (cosine >= ASIDE && inInfo.Distance2() <= REACH_ASIDE * REACH_ASIDE);
}

SceneObject* AbilityUsableWithHandAnimation::FindHand() const
{
	// The free hand is the one opposite to the weapon: a left-handed weapon leaves the right hand
	// for the effects.
	const bool isLeftHanded = WeaponDefs::IsWeaponLefthanded(PlayerGameData()->CurrentWeapon());
	const auto& hands = isLeftHanded ? m_RightHands : m_LeftHands;
	const auto found = std::find_if(hands.begin(), hands.end(), [](const engine::Ref<SceneObject>& inEach) {
		return inEach && inEach->IsActive();
	});
	return found != hands.end() ? found->Get() : nullptr;
}

engine::Task AbilityUsableWithHandAnimation::GetPrepareAbilityTask(engine::Ref<SceneObject>, float, int)
{
	return Nothing();
}

engine::Task AbilityUsableWithHandAnimation::StartAbilityTask(int inTaskID)
{
	PlayGesture();
	PlaySound(m_AbilityStart);
	co_await engine::NextFrame();
	const engine::Ref<SceneObject> hand = FindHand();
	// These three tasks are started but not awaited. The light and the particles last longer than
	// the preparation and must not hold up the main part.
	StartTask(GetPrepareAbilityTask(hand, TIME_TO_START, inTaskID));
	StartTask(ShowLight(hand, TIME_TO_START, inTaskID));
	StartTask(ShowHandParticles(hand, TIME_TO_START, inTaskID));
	co_await engine::Seconds(TIME_TO_START);
	// Raised before the health is tested, so listeners are told even if the player died during the
	// preparation.
	OnAbilityFinishedPreparing(*this);
	const PlayerStatus* status = OwnStatus();
	if (status != nullptr && status->ActualHP() > 0.0f)
	{
		PlaySound(m_AbilityExecute);
		// The handle lets HandleDeath stop the main part alone, instead of this whole task with
		// the EndUse below.
		m_MainTask = StartTask(GetMainAbilityTask(hand, inTaskID));
		co_await m_MainTask;
	}
	EndUse();
}

void AbilityUsableWithHandAnimation::PlayGesture()
{
	if (m_CurrentWeaponAnimator && m_HandAnimation != Gesture::None)
	{
		m_CurrentWeaponAnimator->SetHandAnimation(static_cast<int>(m_HandAnimation));
		StartTask(EndGesture(m_CurrentWeaponAnimator));
	}
}

// Takes the gesture back once the animator has begun it, which HandleGestureProgress reports
// through m_IsAnimationRunning. The time limit makes sure that the value is reset even if no
// report comes. The animator is passed in because another weapon may be selected during the wait,
// and the reset must reach the one that got the gesture.
engine::Task AbilityUsableWithHandAnimation::EndGesture(engine::Ref<WeaponAnimatorBase> inAnimator)
{
	const double end = engine::Time::Now() + MAX_WAIT_FOR_GESTURE;
	while (!m_IsAnimationRunning && engine::Time::Now() < end)
	{
		co_await engine::NextFrame();
	}
	if (inAnimator)
	{
		inAnimator->SetHandAnimation(static_cast<int>(Gesture::None));
	}
}

void AbilityUsableWithHandAnimation::PlaySound(const std::shared_ptr<engine::AudioClip>& inClip)
{
	if (inClip == nullptr)
	{
		return;
	}
	if (m_AudioSource)
	{
		// `PlayOneShot`, because the second sound of a use begins while the first one still plays.
		m_AudioSource->PlayOneShot(inClip);
	}
	else
	{
		// Without an audio source of its own, the ability plays the clip at its position, through
		// the mixer group for effects.
		engine::AudioSource::PlayAtPoint(inClip, Holder().Position(), 1.0f,
		                                 AudioMixerController::GetGroup(AudioMixerController::AudioGroup::Effects));
	}
}

engine::Task AbilityUsableWithHandAnimation::ShowLight(engine::Ref<SceneObject> inHand, float inTime, int inTaskID)
{
	if (m_LightColor.A == 0.0f || !inHand || OwnStatus() == nullptr)
	{
		co_return;
	}
	const engine::Ref<engine::Light> light = inHand->AddComponent<engine::Light>();
	light->SetColor(m_LightColor);
	// Alpha serves as the size of the light: 1 gives a range of 4, and 0.5 a range of 2.
	light->SetRange(m_LightColor.A * 4.0f);
	const TimedObjectNotCompensate preparing(inTime);
	while (light && preparing > engine::Time::Now() && inTaskID == m_AbilityTaskID && OwnStatus()->ActualHP() > 0.0f)
	{
		const float least = 5.0f * preparing.Normalized01();
		// A new random value in each frame makes the light flicker. Halfway, at 0.5, it lies
		// between 2.5 and 4.5.
		light->SetIntensity(engine::Random::Range(least, least + 2.0f));
		co_await engine::NextFrame();
	}
	const TimedObjectNotCompensate fading(1.0f);
	// Unlike the loop above, the fading does not test the health, so the light also fades out
	// after the player's death. A newer use still ends it.
	while (light && fading > engine::Time::Now() && inTaskID == m_AbilityTaskID)
	{
		light->SetIntensity((1.0f - fading.Normalized01()) * 8.0f);
		co_await engine::NextFrame();
	}
	// The hand stays after the use, so the added light must be removed however the loops ended. It
	// may already have gone together with the hand.
	if (light)
	{
		light->Holder().RemoveComponent(*light);
	}
}

SceneObject* AbilityUsableWithHandAnimation::PutIntoHand(const engine::Ref<SceneObject>& inParticle,
                                                         SceneObject& inHand, float inDepth) const
{
	if (inParticle)
	{
		// The reset drops the pose left by the previous use; the particle is then moved along the
		// hand's own Y axis.
		inParticle->SetParent(&inHand, engine::KeepPose::Reset);
		inParticle->SetLocalPosition({0.0f, -inDepth, 0.0f});
	}
	return inParticle.Get();
}

engine::Task AbilityUsableWithHandAnimation::ShowHandParticles(engine::Ref<SceneObject> inHand, float inTime,
                                                               int inTaskID)
{
	SceneObject* first = inHand ? PutIntoHand(m_Particle1, *inHand, PARTICLE_DEPTH) : nullptr;
	// The first particle is required: without it, or without a hand, the second one is not shown
	// either.
	if (first == nullptr)
	{
		co_return;
	}
	first->SetActive(true);
	co_await engine::Seconds(inTime - PARTICLE_OVERLAP);
	const PlayerStatus* status = OwnStatus();
	// During the wait, a newer use may have begun, the player may have died or the hand may be
	// gone. Then the first particle is hidden and the second is left out.
	if (inTaskID != m_AbilityTaskID || status == nullptr || status->ActualHP() <= 0.0f || !inHand)
	{
		StartTask(HideAfter(m_Particle1, 0.0f));
		co_return;
	}
	if (SceneObject* second = PutIntoHand(m_Particle2, *inHand, 0.0f))
	{
		second->SetActive(true);
		StartTask(HideAfter(m_Particle2, 5.0f));
	}
	StartTask(HideAfter(m_Particle1, 1.0f));
	co_await engine::Seconds(PARTICLE_OVERLAP);
}

engine::Task AbilityUsableWithHandAnimation::HideAfter(engine::Ref<SceneObject> inParticle, float inSeconds)
{
	// With zero there is no wait at all, which the cancelled use above relies on to hide its
	// particle promptly.
	if (inSeconds > 0.0f)
	{
		co_await engine::Seconds(inSeconds);
	}
	if (inParticle)
	{
		inParticle->SetActive(false);
	}
}

// --- The weapon in the hands ---

void AbilityUsableWithHandAnimation::RegisterSelector()
{
	// The test for an empty subscription prevents a second registration, which would handle each
	// selection twice.
	if (m_WeaponSelector && m_SelectorSubscription.IsEmpty())
	{
		m_SelectorSubscription.Add(m_WeaponSelector->OnWeaponSelected, this,
		                           &AbilityUsableWithHandAnimation::HandleWeaponSelected);
		// The event only reports later selections, so the weapon already in the hands is taken
		// over here.
		HandleWeaponSelected(m_WeaponSelector->GetCurrentWeaponController());
	}
}

void AbilityUsableWithHandAnimation::HandleWeaponSelected(WeaponController* inController)
{
	FollowAnimator(inController != nullptr ? inController->WeaponAnimator() : nullptr);
}

void AbilityUsableWithHandAnimation::FollowAnimator(WeaponAnimatorBase* inAnimator)
{
	// The old animator is released before the new one is stored, so that only the followed one can
	// change m_IsAnimationRunning. Passing nullptr just releases it.
	if (m_CurrentWeaponAnimator)
	{
		m_CurrentWeaponAnimator->OnAbilityusedStateChanged.Remove(
		    this, &AbilityUsableWithHandAnimation::HandleGestureProgress);
	}
	m_CurrentWeaponAnimator = inAnimator;
	// If the weapon is put away during a gesture, no event reports the gesture's end. A flag that stayed set would end
	// each later gesture immediately.
	m_IsAnimationRunning = false;
	if (inAnimator != nullptr)
	{
		inAnimator->OnAbilityusedStateChanged.Add(this, &AbilityUsableWithHandAnimation::HandleGestureProgress);
	}
}

void AbilityUsableWithHandAnimation::HandleGestureProgress(AnimatorStateProgress inProgress)
{
	// Any progress other than Began counts as not running.
	m_IsAnimationRunning = inProgress == AnimatorStateProgress::Began;
}

// --- Deployed objects ---

void AbilityProjectile::Describe(engine::TypeDescription& outType)
{
	AbilityUsableWithHandAnimation::Describe(outType);
	outType.Field("m_Projectile", &AbilityProjectile::m_Projectile);
}

void AbilityProjectile::HandleDestroyed()
{
	AbilityUsableWithHandAnimation::HandleDestroyed();
	// Deployed objects are recorded only where DoSpecialEffect had authority to create them, so
	// their removal is left to the server.
	if (NetworkingUtilities::IsServer())
	{
		m_Deployed.Destroy();
	}
}

engine::Task AbilityProjectile::GetMainAbilityTask(engine::Ref<SceneObject> inHand, int)
{
	DoSpecialEffect(inHand.Get());
	ReportNoise();
	// The object is deployed at the start; this wait only keeps the use open, so EndUse follows
	// about two seconds later unless death ends it earlier. The noise is reported even if nothing
	// was deployed.
	co_await engine::Seconds(LAUNCH_SECONDS);
}

void AbilityProjectile::ReportNoise() const
{
	if (HearEngine* ear = HearEngine::Instance())
	{
		ear->CreateSoundEvent(PlayerGameData()->HumanBrain(), HearEngine::EventType::Ability);
	}
}

void AbilityProjectile::DoSpecialEffect(const SceneObject* inHand)
{
	// After a round, the players are moved elsewhere, and an object deployed now would stay behind as a trap for
	// others.
	if (!NetworkingUtilities::HasAuthority() || !m_Projectile || !GameModeBase::AllowsShooting())
	{
		return;
	}
	const ::PlayerGameData& user = *PlayerGameData();
	SceneObject& object =
	    InstantiateWithMultiplayer(m_Projectile, AbilityToken(user.MultiplayerTeam(), user.MultiplayerSide()));
	// The order matters: the object is recorded for the later clean-up, then placed and given its
	// lifetime and owner, and only then set in motion. Movement started earlier would begin
	// without its launch pose and owner.
	m_Deployed.Add(object);
	SetupProjectilePositionAndRotation(object, inHand);
	// The template must contain a ProjectileBase, as the result is used without a test.
	auto& projectile = *object.GetComponent<ProjectileBase>();
	SetupProjectile(projectile);
	projectile.ActivateMovement();
}

void AbilityProjectile::ActivateProjectile(SceneObject& outProjectile, MultiplayerDefs::Team inTeam,
                                           MultiplayerDefs::Side inSide)
{
	auto* entity = outProjectile.GetComponent<engine::NetEntity>();
	outProjectile.SetActive(false);
	// The team and side are handed over when attaching, so an entity that is still attached is
	// detached first. Objects without an entity are only switched off and on.
	if (entity != nullptr && entity->IsAttached())
	{
		entity->Detach();
	}
	outProjectile.SetActive(true);
	if (entity != nullptr)
	{
		entity->Attach(std::make_shared<AbilityToken>(inTeam, inSide));
	}
}

void AbilityProjectile::SetupProjectile(ProjectileBase& outProjectile)
{
	// With a lifetime of 0 no timer is set here.
	if (m_Lifetime > 0.0f)
	{
		outProjectile.SetAutoExplodeAfter(m_Lifetime);
	}
	outProjectile.SetOwner(PlayerGameData()->HumanBrain(), PlayerGameData()->MultiplayerSide());
}

Vector3 AbilityProjectile::LaunchPosition(const SceneObject* inHand) const
{
	const SceneObject& camera = PlayerGameData()->SceneCamera()->Holder();
	AimPointUpdater* aim = PlayerGameData()->AimPointUpdater();
	// A missing aim updater is treated like a missing hand, because the hand's position cannot be
	// converted without it.
	if (inHand == nullptr || aim == nullptr)
	{
		return camera.Position();
	}
	return aim->ConvertWeaponPositionToScenePosition(inHand->Position());
}

void AbilityProjectile::SetupProjectilePositionAndRotation(SceneObject& outProjectile, const SceneObject* inHand)
{
	// The object starts at the hand but takes the camera's rotation, so it faces where the player
	// looks and not where the animated hand points.
	outProjectile.SetPose(LaunchPosition(inHand), PlayerGameData()->SceneCamera()->Holder().Rotation());
}
