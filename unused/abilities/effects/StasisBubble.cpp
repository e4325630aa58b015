/*
 * Runs a bubble around a target and, if the target can be held, freezes it until the bubble
 * bursts. Callers set the target and duration first, then call Restart, which starts separate
 * tasks for the opening flash, the burst and the release. The tasks share m_TaskID: a new number
 * makes older tasks outdated, and they compare it after their waits. Clearing m_WantRun only cuts
 * the waits short, so the burst and the release still follow.
 */
#include "unused/abilities/effects/StasisBubble.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/ai/controllers/EnemyInitializer.h"
#include "game/ai/controllers/HumanController.h"
#include "game/characters/appearance/OnWillRenderRedirectorWrapper.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/characters/records/BasicBrain.h"

#include <algorithm>

using engine::Color;
using engine::Vector3;

namespace
{

const engine::Registration<StasisBubble> STASIS_BUBBLE_REGISTRATION("StasisBubble");

constexpr float SOUND_BEFORE = 1.0f;
constexpr float FLASH_SECONDS = 0.5f;
constexpr float FADE_SECONDS = 0.3f;
constexpr float SPARE_ROOM = 1.2f;
constexpr float USUAL_SIZE = 2.0f;
constexpr std::array<Color, 2> WHITE{Color{1.0f, 1.0f, 1.0f, 1.0f}, Color{1.0f, 1.0f, 1.0f, 1.0f}};
constexpr std::array<Color, 2> BLACK{Color{0.0f, 0.0f, 0.0f, 1.0f}, Color{0.0f, 0.0f, 0.0f, 1.0f}};

// The order matches the indices of a Colors array. The function-local static builds the IDs on
// first use.
const std::array<engine::PropertyId, 2>& BubbleColorIds()
{
	static const std::array<engine::PropertyId, 2> s_Ids{"_Color", "_Color2"};
	return s_Ids;
}

// Returns the renderer whose bounds are the size of a bot. Returns nullptr for players.
const engine::Renderer* RendererOf(const engine::SceneObject& inBody)
{
	const auto* initializer = inBody.GetComponent<EnemyInitializer>();
	if (initializer == nullptr)
	{
		return nullptr;
	}
	const auto& redirectors = initializer->m_OnWillRenderRedirectors;
	const auto* redirector = redirectors.empty() ? nullptr : redirectors.front().Get();
	// The first redirector's renderer is preferred; the search through the children is the
	// fallback.
	return redirector != nullptr ? redirector->GetComponent<engine::Renderer>()
	                             : inBody.GetComponentInChildren<engine::Renderer>();
}

// Returns nullptr if the target can't be frozen: only bodies of normal weight can.
HumanController* BodyToHold(const BasicBrain* inTarget)
{
	const engine::SceneObject* root = inTarget != nullptr ? inTarget->Memory().RootTransform.Get() : nullptr;
	auto* body = root != nullptr ? root->GetComponent<HumanController>() : nullptr;
	const bool isHeld = body != nullptr && inTarget->WeightCategory == EnemyDefs::WeightCategories::Normal;
	return isHeld && body->CanDoRagdoll() ? body : nullptr;
}

} // namespace

void StasisBubble::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_AudioSource", &StasisBubble::m_AudioSource);
	outType.Field("m_ObjectStatus", &StasisBubble::m_ObjectStatus);
}

void StasisBubble::HandleCreated()
{
	auto* renderer = GetComponent<engine::Renderer>();
	// Without a renderer the material stays null, and Flash then ends at once without waiting.
	m_Material = renderer != nullptr ? renderer->MaterialInstance() : nullptr;
	for (std::size_t i = 0; i < m_OriginalColors.size() && m_Material != nullptr; ++i)
	{
		m_OriginalColors[i] = m_Material->GetColor(BubbleColorIds()[i]);
	}
}

void StasisBubble::SetDuration(float inSeconds)
{
	// Takes effect at the next Restart, because running tasks received their duration when they
	// started.
	m_Duration = inSeconds;
	if (m_ObjectStatus)
	{
		m_ObjectStatus->SetHPDoDamage(m_ObjectStatus->MaximumHP());
	}
}

void StasisBubble::Restart()
{
	// Must be set before the tasks start, or their WaitFor would return immediately.
	m_WantRun = true;
	const int id = ++m_TaskID;
	EnvelopTarget();
	// A target that BodyToHold rejects is still enveloped and the bubble still runs its course,
	// but nothing is frozen or released.
	if (HumanController* body = BodyToHold(m_Target.Get()))
	{
		body->SwitchToFreeze();
		StartTask(Unfreeze(m_Target, m_Duration, id));
	}
	StartTask(Flash(WHITE, m_OriginalColors, FLASH_SECONDS));
	StartTask(Burst(m_Duration, id));
}

void StasisBubble::ForceStop()
{
	// The new ID makes a pending Unfreeze skip the release. The wait in Burst is then 0 - 1 = -1
	// seconds, so the sound plays without delay.
	StartTask(Burst(0.0f, ++m_TaskID));
}

void StasisBubble::EnvelopTarget()
{
	const engine::SceneObject* root = m_Target ? m_Target->Memory().RootTransform.Get() : nullptr;
	if (root == nullptr)
	{
		return;
	}
	const engine::Renderer* renderer = RendererOf(*root);
	// Servers don't render, so bounds are empty there.
	const bool isBot = renderer != nullptr && renderer->Bounds().Size() != Vector3::Zero();
	const Vector3 size = isBot ? renderer->Bounds().Size() * SPARE_ROOM : Vector3::One() * USUAL_SIZE;
	Holder().SetPosition(isBot ? renderer->Bounds().Center : root->Position());
	// The scale is uniform and follows the longest side: bounds of 1 x 2 x 1 give 2 * 1.2 = 2.4.
	// Without usable bounds it is 2.
	Holder().SetLocalScale(Vector3::One() * std::max({size.X, size.Y, size.Z}));
}

// Returns early on a new task ID or after Stop, and doesn't tell which, so callers have to compare
// the ID themselves. Zero or negative seconds return without waiting a frame.
engine::Task StasisBubble::WaitFor(float inSeconds, int inTaskID)
{
	const double end = engine::Time::Now() + inSeconds;
	while (inTaskID == m_TaskID && m_WantRun && engine::Time::Now() < end)
	{
		co_await engine::NextFrame();
	}
}

// With a duration of 30 seconds, the sound plays at 29, the bubble turns white from 30 to 30.5,
// fades to black until about 30.8 and is then deactivated.
engine::Task StasisBubble::Burst(float inAfter, int inTaskID)
{
	co_await WaitFor(inAfter - SOUND_BEFORE, inTaskID);
	if (inTaskID != m_TaskID)
	{
		co_return;
	}
	if (m_AudioSource)
	{
		m_AudioSource->Play();
	}
	co_await engine::Seconds(SOUND_BEFORE);
	co_await Flash(m_OriginalColors, WHITE, FLASH_SECONDS);
	if (inTaskID == m_TaskID)
	{
		co_await Flash(WHITE, BLACK, FADE_SECONDS);
	}
	if (inTaskID == m_TaskID)
	{
		Holder().SetActive(false);
	}
}

engine::Task StasisBubble::Unfreeze(engine::Ref<BasicBrain> inTarget, float inAfter, int inTaskID)
{
	co_await WaitFor(inAfter, inTaskID);
	// The bubble is turning white during this time. With a duration of 30 seconds the body is
	// released at about 30.5, when the bubble is fully white.
	co_await engine::Seconds(FLASH_SECONDS);
	// The conditions are checked again because the target may have changed or gone during the
	// wait.
	HumanController* body = inTaskID == m_TaskID ? BodyToHold(inTarget.Get()) : nullptr;
	if (body != nullptr)
	{
		body->SwitchToUnFreeze(true);
		body->StartTask(body->SwitchToRagdoll(0.0f, -Vector3::Up(), true));
	}
}

engine::Task StasisBubble::Flash(Colors inFrom, Colors inTo, float inSeconds)
{
	const double start = engine::Time::Now();
	float share = 0.0f;
	while (m_Material != nullptr && share < 1.0f)
	{
		// Clamping makes the last step write exactly the end colours before the loop ends.
		// inSeconds must be positive, as it is the divisor.
		share = engine::Clamp01(static_cast<float>(engine::Time::Now() - start) / inSeconds);
		for (std::size_t i = 0; i < inFrom.size(); ++i)
		{
			m_Material->SetColor(BubbleColorIds()[i], engine::Lerp(inFrom[i], inTo[i], share));
		}
		co_await engine::NextFrame();
	}
}
