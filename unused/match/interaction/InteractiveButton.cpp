/*
 * Sends a message to a list of receivers when the button is used, and shows by its materials
 * whether it is enabled. Every flash renderer gets a private copy of its material, made at
 * creation, so colours can change without touching the shared original. ResetMaterials puts the
 * resting look back, and Flash animates the copies for a short time. Both work on the same holders
 * and stop the running tween first.
 */
#include "unused/match/interaction/InteractiveButton.h"

#include "engine/audio/AudioClip.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/match/triggers/MessageReceiver.h"

#include <algorithm>

namespace
{

const engine::Registration<InteractiveButton> INTERACTIVE_BUTTON_REGISTRATION("InteractiveButton");

constexpr float FLASH_SECONDS = 0.3f;
constexpr float FLASH_BRIGHTNESS = 1.22f;

engine::Color Scale(const engine::Color& inColor, float inFactor)
{
	// Alpha is scaled together with the colour channels.
	return {inColor.R * inFactor, inColor.G * inFactor, inColor.B * inFactor, inColor.A * inFactor};
}

} // namespace

void InteractiveButton::Describe(engine::TypeDescription& outType)
{
	InteractiveUsableObject::Describe(outType);
	outType.Field("m_Message", &InteractiveButton::m_Message);
	outType.Field("m_TargetScripts", &InteractiveButton::m_TargetScripts);
	outType.Field("m_FlashRenderer", &InteractiveButton::m_FlashRenderer);
	outType.Field("m_FlashColorEnabled", &InteractiveButton::m_FlashColorEnabled);
	outType.Field("m_FlashColorDisabled", &InteractiveButton::m_FlashColorDisabled);
	outType.Field("m_FlashCycles", &InteractiveButton::m_FlashCycles);
}

void InteractiveButton::HandleCreated()
{
	InteractiveUsableObject::HandleCreated();
	for (const engine::Ref<engine::Renderer>& renderer : m_FlashRenderer)
	{
		const std::shared_ptr<engine::Material> original = renderer ? renderer->SharedMaterial() : nullptr;
		// Renderers without a material get no holder, so m_MaterialHolders can be shorter than
		// m_FlashRenderer and the indices needn't match.
		if (original == nullptr)
		{
			engine::Log::Warning("Null object in flash renderer on " + Holder().Name());
			continue;
		}
		m_MaterialHolders.push_back({renderer, original, std::make_shared<engine::Material>(*original), {}});
	}
}

void InteractiveButton::HandleEnabled()
{
	InteractiveUsableObject::HandleEnabled();
	for (const engine::Ref<MessageReceiver>& target : m_TargetScripts)
	{
		if (target)
		{
			Listen(target->OnEnabledStateChanged, &InteractiveButton::HandleTargetEnabledChanged);
		}
		else
		{
			engine::Log::Error("Null messega receiver on button " + Holder().Name());
		}
	}
	// Brings the look up to date with the targets' state on enabling.
	ResetMaterials();
}

// The new state passed in is ignored, because the button's state depends on all targets together.
void InteractiveButton::HandleTargetEnabledChanged(bool)
{
	StartHandling();
	ResetMaterials();
}

bool InteractiveButton::GetIsEnabled() const
{
	// A button without targets counts as enabled. Otherwise one enabled target is enough, and null
	// entries count as disabled.
	return m_TargetScripts.empty() ||
	       std::any_of(m_TargetScripts.begin(), m_TargetScripts.end(),
	                   [](const auto& inTarget) { return inTarget && inTarget->IsEnabled(); });
}

bool InteractiveButton::OnUse()
{
	// Only the flash depends on the state; the message below goes to every target that isn't null.
	if (GetIsEnabled())
	{
		StartTask(Flash(m_FlashColorEnabled, FLASH_SECONDS, m_FlashCycles));
	}
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	for (const engine::Ref<MessageReceiver>& target : m_TargetScripts)
	{
		if (target)
		{
			// The receivers also get the player's transform, or null when there is no current
			// player.
			target->FireTriggerMessage(m_Message, player != nullptr ? player->HumanTransform() : nullptr);
		}
		else
		{
			engine::Log::Error("Null target script on button " + Holder().Name());
		}
	}
	OnButtonUsed();
	return InteractiveUsableObject::OnUse();
}

void InteractiveButton::ResetMaterials()
{
	const bool isEnabled = GetIsEnabled();
	for (MaterialHolder& holder : m_MaterialHolders)
	{
		// A tween still running would overwrite the colour set on the next line. This also means
		// that a target changing state cuts a flash short.
		holder.m_Tweener.Stop();
		holder.m_MaterialInstance->SetMainColor(Scale(m_FlashColorDisabled, COLOR_HDR_MULTIPLIER));
		if (holder.m_Renderer)
		{
			// The enabled look is the untouched original; the disabled look is the copy in the
			// disabled colour.
			holder.m_Renderer->SetSharedMaterial(isEnabled ? holder.m_MaterialOriginal : holder.m_MaterialInstance);
		}
	}
}

engine::Task InteractiveButton::Flash(engine::Color inColor, float inSeconds, int inLoops)
{
	// At least one loop, as the duration is divided by this number.
	const int loops = std::max(inLoops, 1);
	for (MaterialHolder& holder : m_MaterialHolders)
	{
		if (holder.m_Renderer)
		{
			holder.m_Renderer->SetSharedMaterial(holder.m_MaterialInstance);
		}
		holder.m_Tweener.Stop();
		// The whole flash takes inSeconds however many loops it has: 0.3 seconds with 4 loops
		// gives 0.075 seconds each. The lambda holds the material by shared pointer, so it stays
		// alive as long as the tween can call it.
		holder.m_Tweener = engine::Tween::Colors(engine::Color(), Scale(inColor, FLASH_BRIGHTNESS), inSeconds / loops,
		                                         [material = holder.m_MaterialInstance](const engine::Color& inStep) {
			                                         material->SetMainColor(Scale(inStep, COLOR_HDR_MULTIPLIER));
		                                         })
		                       .SetLoops(loops, engine::TweenLoop::PingPong)
		                       .SetTarget(*this);
	}
	// Ping-pong changes direction on each loop, so an even count ends at the starting colour and
	// the resting look is restored. An odd count, such as 3, ends at the flash colour, which stays
	// until the next ResetMaterials.
	if (loops % 2 == 0)
	{
		co_await engine::Seconds(inSeconds);
		ResetMaterials();
	}
}
