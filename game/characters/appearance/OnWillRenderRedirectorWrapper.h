#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/maths/Shapes.h"

namespace engine
{
class Renderer;
}

class BrainHolder;
class BasicBrain;

// Reports when the player's camera or the cutscene camera is about to render the renderer on this object. Enabled only
// while there are listeners.
class OnWillRenderRedirector : public engine::Component
{
public:
	void HandleCreated() override;
	void HandleEnabled() override;

protected:
	virtual bool IsCurrentCameraValid() const = 0;
	virtual void FireEvent(const engine::Bounds& inBounds) = 0;

private:
	void HandleWillRender();

	engine::Ref<engine::Renderer> m_Renderer;
};

// Reports the character's brain as well.
class OnWillRenderRedirectorWrapper final : public OnWillRenderRedirector
{
public:
	using Listener = engine::Callback<void(const engine::Bounds&, BasicBrain*)>;

	OnWillRenderRedirectorWrapper();
	~OnWillRenderRedirectorWrapper() override;

	void AddOnWillRender(Listener inListener);
	void RemoveOnWillRender(const Listener& inListener);

	void HandleCreated() override;

	static void Describe(engine::TypeDescription& outType);

protected:
	bool IsCurrentCameraValid() const override;
	void FireEvent(const engine::Bounds& inBounds) override;

private:
	engine::Ref<BrainHolder> m_BrainComponent;
	engine::Ref<BasicBrain> m_Brain;
	engine::Event<const engine::Bounds&, BasicBrain*> m_OnWillRender;
};
