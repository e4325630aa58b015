#pragma once

#include "engine/core/Template.h"
#include "engine/maths/Vector.h"
#include "game/core/scene/ComponentSingleton.h"

#include <memory>
#include <vector>

namespace engine
{
class Renderer;
}

namespace Settings
{
enum class ShadowQuality;
}

class OnWillRenderRedirectorWrapper;
class PooledSceneObject;
template <class T>
class SceneObjectPool;

namespace FX::Shadows
{

class ShadowRenderer;

// Lends pooled projectors to characters with projected shadows and updates them. `Instance` returns nullptr in scenes
// without one.
class ShadowManager final : public Singletons::ComponentSingleton<ShadowManager>
{
public:
	using Redirectors = std::vector<engine::Ref<OnWillRenderRedirectorWrapper>>;

	// The redirectors report when the character is about to be rendered.
	static void AttachShadowProjector(engine::SceneObject& inTarget,
	                                  const std::vector<engine::Ref<engine::Renderer>>& inRenderers,
	                                  int inMaximumLODLevel, const Redirectors& inRedirectors);
	static void ReturnShadowProjector(engine::SceneObject* inTarget, const Redirectors& inRedirectors);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleUpdate() override;

	// --- Not called yet ---
	static void EnableAllProjectors(bool inIsOn);

private:
	struct ShadowInfo
	{
		engine::Ref<engine::SceneObject> m_Transform; // the shadow's owner
		engine::Ref<PooledSceneObject> m_PooledSceneObject;
		engine::Ref<ShadowRenderer> m_ShadowRenderer;
		bool m_IsInView = false;
	};

	static bool CanRenderShadow(const ShadowInfo& inInfo, const engine::SceneObject& inCamera);
	void HandleShadowQuality(Settings::ShadowQuality inQuality);

	engine::Template m_ProjectorTemplate;
	std::shared_ptr<SceneObjectPool<PooledSceneObject>> m_Pool;
	std::vector<ShadowInfo> m_TargetMap;
};

// Character with a projected shadow, if the shadow quality is `Low`.
class ShadowTarget final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	void HandleShadowQuality(Settings::ShadowQuality inQuality);
	void HandleShadow(bool inIsEnabled);

	engine::Ref<engine::SceneObject> m_TargetTransform;
	std::vector<engine::Ref<engine::Renderer>> m_TartgetRenderers;
	int m_MaximumLODLevel = 0;

	ShadowManager::Redirectors m_OnWillRenderRedirectors;
	bool m_WantShadow = false;
	bool m_HasShadow = false;
};

} // namespace FX::Shadows
