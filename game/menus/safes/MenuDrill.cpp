#include "game/menus/safes/MenuDrill.h"

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/render/ParticleSystem.h"
#include "engine/ui/UiManager.h"
#include "game/assets/bundles/AssetBundlesSceneDataManager.h"
#include "game/core/messages/Messenger.h"
#include "game/menus/safes/MenuCards.h"
#include "game/menus/safes/MenuSafe.h"
#include "game/menus/safes/SafeAnimationController.h"

using engine::UiManager;

namespace
{

const engine::Registration<MenuDrill> MENU_DRILL("MenuDrill");

constexpr const char* LOADING_OVERLAY = "SafeLoading";
constexpr const char* LAST_PUSH = "A_DrillForward3/4";
constexpr float HURRIED_SPEED = 5.0f;

} // namespace

void MenuDrill::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Sparks", &MenuDrill::m_Sparks);
	outType.Field("m_Light", &MenuDrill::m_Light);
	outType.Field("m_DrillWaitSeconds", &MenuDrill::m_DrillWaitSeconds);
	outType.Field("m_ParticleSystem", &MenuDrill::m_ParticleSystem);
	outType.Field("CameraAnimator", &MenuDrill::CameraAnimator);
}

void MenuDrill::HandleCreated()
{
	UiManager::Show(LOADING_OVERLAY);
	CameraAnimator->Holder().SetActive(false);
	m_Animation = GetComponent<engine::ClipPlayer>();
	m_AudioSource = GetComponent<engine::AudioSource>();
}

void MenuDrill::HandleStarted()
{
	StartTask(Begin());
}

void MenuDrill::HandleDestroyed()
{
	// The scene may be closed before `Begin` has hidden the curtain.
	UiManager::Hide(LOADING_OVERLAY);
	m_ResourceHolderLoop.reset();
}

engine::Task MenuDrill::Begin()
{
	engine::Until hasSceneData([] {
		const AssetBundlesSceneDataManager* data = AssetBundlesSceneDataManager::Instance();
		return data == nullptr || data->m_IsLoaded;
	});
	co_await hasSceneData;
	m_ResourceHolderLoop = AssetBundlesManager::Instance().RequestLoadAssetBundle<engine::AudioClip>(
	    AssetBundlePriority::SceneAudio, "Sounds-Safe_opening-cash_drill_loop_01", true);
	engine::Until hasLoop([loop = m_ResourceHolderLoop] { return loop->IsDone(); });
	co_await hasLoop;
	CameraAnimator->Holder().SetActive(true);
	UiManager::Hide(LOADING_OVERLAY);
	co_await engine::Seconds(0.5);
	m_IsDrilling = true;
	StartTask(HandleAnims());
	PlaySounds();
}

// Schedules the loop to start when the first sound ends. Frames are too far apart for a gapless switch.
void MenuDrill::PlaySounds()
{
	const std::shared_ptr<engine::AudioClip> start = m_AudioSource->Clip();
	const float seconds = start != nullptr ? start->Length() : 0.0f;
	m_AudioSource->PlayOneShot(start);
	m_AudioSource->SetClip(m_ResourceHolderLoop->Asset());
	m_AudioSource->SetLooping(true);
	m_AudioSource->PlayScheduled(engine::AudioSource::ClockNow() + seconds);
}

engine::Task MenuDrill::HandleAnims()
{
	m_Animation->Play();
	m_Sparks->Play();
	m_Light->SetActive(true);
	co_await engine::Seconds(m_DrillWaitSeconds);
	PlayLastPush();
	if (auto* safe = engine::FindComponent<MenuSafe>())
	{
		safe->PlayAnimation([drill = engine::Ref(this)] {
			if (drill)
			{
				drill->OnExplosionEvent();
			}
		});
	}
	co_await engine::Seconds(0.5);
	StopSparks();
}

void MenuDrill::PlayLastPush()
{
	if (engine::ClipState* push = m_Animation->FindState(LAST_PUSH))
	{
		push->Layer = 1;
		m_Animation->Play(LAST_PUSH);
	}
}

void MenuDrill::StopSparks()
{
	m_Sparks->StopEmitting();
	m_Light->SetActive(false);
}

void MenuDrill::HurryUp()
{
	PlayLastPush();
	for (engine::ClipState& state : m_Animation->States())
	{
		state.Speed = HURRIED_SPEED;
	}
	StopSparks();
	for (engine::ParticleSystem* blast : m_ParticleSystem->Holder().GetComponentsInChildren<engine::ParticleSystem>())
	{
		blast->SetSimulationSpeed(HURRIED_SPEED);
	}
	OnExplosionEvent();
}

void MenuDrill::OnExplosionEvent()
{
	// If the player has skipped the drilling, the safe's animation still calls this after the explosion.
	if (!std::exchange(m_IsDrilling, false))
	{
		return;
	}
	m_Animation->Stop();
	Holder().SetActive(false);
	if (auto* cards = engine::FindComponent<MenuCardsHolder>())
	{
		cards->ShowCards();
	}
	m_ParticleSystem->Play();
	Messenger<>::Broadcast(Messages::SafeRewardAnimationEnded);
	if (auto* controller = engine::FindComponent<SafeAnimationController>())
	{
		controller->IsSkipable = false;
	}
}
