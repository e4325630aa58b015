#include "game/ai/framework/BrainManager_Component.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/match/bots/GameModeAIManager.h"

namespace
{

const engine::Registration<BrainManager_Component> BRAIN_MANAGER_COMPONENT("BrainManager_Component");

constexpr float MIN_PASS = 0.25f; // seconds

} // namespace

void BrainManager_Component::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_BrainDefs", &BrainManager_Component::m_BrainDefs);
}

void BrainManager_Component::HandleCreated()
{
	m_BrainManagerSpecific = std::make_unique<BrainManagerSpecific>(m_BrainDefs);
	ComponentSingletonBase::HandleCreated();
	GameModeAIManager::OnThinkingChanged.Add(this, &BrainManager_Component::HandleThinkingChanged);
}

void BrainManager_Component::HandleEnabled()
{
	if (m_BrainManagerSpecific != nullptr && NetworkingUtilities::HasAuthority())
	{
		StartTask(TickBrains());
	}
}

void BrainManager_Component::HandleDestroyed()
{
	ComponentSingletonBase::HandleDestroyed();
	if (m_BrainManagerSpecific != nullptr) // null if a definition was invalid
	{
		m_BrainManagerSpecific->ReleaseAll();
		m_BrainManagerSpecific = nullptr;
	}
}

void BrainManager_Component::HandleThinkingChanged(bool inIsThinking)
{
	inIsThinking ? m_BrainManagerSpecific->StartBrainTicking() : m_BrainManagerSpecific->StopBrainTicking();
}

engine::Task BrainManager_Component::TickBrains()
{
	co_await engine::NextFrame();
	float delta = MIN_PASS;
	while (true)
	{
		const double start = engine::Time::Now();
		co_await m_BrainManagerSpecific->TickAllBrains(delta);
		delta = static_cast<float>(engine::Time::Now() - start);
		// Even a wait of zero seconds would take a frame.
		if (delta < MIN_PASS)
		{
			co_await engine::Seconds(MIN_PASS - delta);
		}
	}
}
