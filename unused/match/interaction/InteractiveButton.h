#pragma once

#include "engine/maths/Shapes.h"
#include "engine/tween/Tween.h"
#include "game/match/triggers/TriggerDefs.h"
#include "unused/match/interaction/InteractiveObject.h"

#include <vector>

namespace engine
{
class Material;
class Renderer;
} // namespace engine

class MessageReceiver;

// Button on a wall. Sends a message to its targets, such as doors, and flashes when used. Glows dimly while none of its
// targets accepts messages.
class InteractiveButton final : public InteractiveUsableObject
{
public:
	static constexpr float COLOR_HDR_MULTIPLIER = 0.25f;

	engine::Event<> OnButtonUsed;

	bool OnUse() override;
	bool GetIsEnabled() const override;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;

private:
	struct MaterialHolder
	{
		engine::Ref<engine::Renderer> m_Renderer;
		std::shared_ptr<engine::Material> m_MaterialOriginal;
		std::shared_ptr<engine::Material> m_MaterialInstance;
		engine::Tween m_Tweener;
	};

	void HandleTargetEnabledChanged(bool inIsEnabled);
	void ResetMaterials();
	engine::Task Flash(engine::Color inColor, float inSeconds, int inLoops);

	TriggerDefs::Message m_Message = TriggerDefs::Message::On;
	std::vector<engine::Ref<MessageReceiver>> m_TargetScripts;
	std::vector<engine::Ref<engine::Renderer>> m_FlashRenderer;
	engine::Color m_FlashColorEnabled{0.0f, 1.0f, 0.0f, 1.0f};
	engine::Color m_FlashColorDisabled{1.0f, 0.0f, 0.0f, 1.0f};
	int m_FlashCycles = 2;

	std::vector<MaterialHolder> m_MaterialHolders;
};
