#include "unused/showroom/LipSyncTester.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/characters/appearance/FaceAnimator.h"

namespace
{
const engine::Registration<LipSyncTester> LIP_SYNC_TESTER_REGISTRATION("LipSyncTester");
} // namespace

void LipSyncTester::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Animator", &LipSyncTester::m_Animator);
	outType.Field("m_TestData", &LipSyncTester::m_TestData);
	outType.Field("m_Pause", &LipSyncTester::m_Pause);
}

void LipSyncTester::HandleCreated()
{
	m_Source = m_Animator->GetComponent<engine::AudioSource>();
	if (!m_Source)
	{
		m_Source = m_Animator->Holder().AddComponent<engine::AudioSource>();
	}
	m_Source->SetLooping(false);
	m_PauseTimer = m_Pause;
}

void LipSyncTester::HandleUpdate()
{
	if (m_Source->IsPlaying())
	{
		return;
	}
	m_PauseTimer -= engine::Time::Delta();
	if (m_PauseTimer < 0.0f)
	{
		m_PauseTimer = m_Pause;
		PlayNext();
	}
}

void LipSyncTester::PlayNext()
{
	if (m_TestData.empty())
	{
		return;
	}
	const std::string folder = "Sounds/Speech/English/";
	const std::string name = m_TestData[m_Current < m_TestData.size() ? m_Current : 0];
	m_Current = m_Current < m_TestData.size() ? m_Current + 1 : 1;
	const std::shared_ptr<engine::AudioClip> clip = engine::Resources::Load<engine::AudioClip>(folder + name);
	if (clip == nullptr)
	{
		engine::Log::Error("Can't load audio file " + folder + name);
		return;
	}
	m_Source->SetClip(clip);
	m_Source->Play();
	m_Animator->PlayLipSync(*m_Source, folder + "LipSync/" + name);
}
