#include "game/menus/safes/MenuSafe.h"

#include "engine/animation/Animator.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "game/menus/safes/SafeRewardManager.h"

#include <algorithm>

namespace
{

const engine::Registration<MenuSafe> MENU_SAFE("MenuSafe");

constexpr float SKIPPED_SPEED = 5.0f;

std::string StingerPath(const char* inPart)
{
	constexpr int BEST = 5;
	const int level = std::clamp(SafeRewardManager::m_SafeID, 1, BEST);
	return "Sounds-Safe_opening-vault_content_stinger_level_" + std::to_string(level) + inPart;
}

} // namespace

void MenuSafe::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Glow", &MenuSafe::m_Glow);
	outType.Operation("OnExplosionEvent", &MenuSafe::OnExplosionEvent);
}

void MenuSafe::HandleCreated()
{
	Animator = GetComponent<engine::Animator>();
	m_AudioSource = GetComponent<engine::AudioSource>();
}

void MenuSafe::HandleStarted()
{
	StartTask(LoadSounds());
}

engine::Task MenuSafe::LoadSounds()
{
	AssetBundlesManager& assets = AssetBundlesManager::Instance();
	m_ResourceHolderIntro =
	    assets.RequestLoadAssetBundle<engine::AudioClip>(AssetBundlePriority::SceneAudio, StingerPath("_intro"), true);
	engine::Until hasIntro([intro = m_ResourceHolderIntro] { return intro->IsDone(); });
	co_await hasIntro;
	m_AudioSource->SetClip(m_ResourceHolderIntro->Asset());
	m_ResourceHolderLoop =
	    assets.RequestLoadAssetBundle<engine::AudioClip>(AssetBundlePriority::SceneAudio, StingerPath("_loop"), true);
}

void MenuSafe::PlayAnimation(std::function<void()> inOnExplosion)
{
	Animator->SetTrigger("PlayTrigger");
	m_OnExplosionEvent = std::move(inOnExplosion);
}

void MenuSafe::OnExplosionEvent()
{
	m_Glow->SetActive(false);
	m_OnExplosionEvent();
	StartTask(HandleSounds());
}

engine::Task MenuSafe::HandleSounds()
{
	m_AudioSource->Play();
	if (m_AudioSource->Clip() != nullptr)
	{
		co_await engine::RealSeconds(m_AudioSource->Clip()->Length());
	}
	if (m_ResourceHolderLoop != nullptr)
	{
		m_AudioSource->SetClip(m_ResourceHolderLoop->Asset());
		m_AudioSource->SetLooping(true);
		m_AudioSource->Play();
	}
}

void MenuSafe::OnSkipAnimation()
{
	Animator->Play("A_safeExplosion", 0.5f);
	Animator->SetSpeed(SKIPPED_SPEED);
}

void MenuSafe::HandleDestroyed()
{
	m_ResourceHolderIntro.reset();
	m_ResourceHolderLoop.reset();
}
