#pragma once

#include "engine/core/Component.h"

#include <cstdint>
#include <functional>

namespace engine
{
class Label;
} // namespace engine

// Free safes in the menu: one becomes ready after each period, and up to three accumulate.
class UiFreeSafe final : public engine::Component
{
public:
	using OnSuccess = std::function<void()>;

	// Calls inOnSuccess if a safe is ready. For the last one, the player first watches a rewarded video, if one is
	// available.
	static void TryOpenFreeSafe(OnSuccess inOnSuccess);
	// Removes one of the ready safes from the player's data.
	static void SubstractFreeSafeTime();

	void HandleEnabled() override;
	void HandleUpdate() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void UpdatedTimer(std::int64_t inNewTime);
	static void OnVideoFinished(int inResult);

	engine::Ref<engine::SceneObject> TimePanel;
	engine::Ref<engine::SceneObject> OpenPanel;
	engine::Ref<engine::SceneObject> Safe0;
	engine::Ref<engine::SceneObject> Safe1;
	engine::Ref<engine::SceneObject> Safe2;
	engine::Ref<engine::Label> TimeCounter;
	std::int64_t _timer = 0;

	// As of the last update: whether at least one, two or three free safes are ready.
	static inline bool _hasOneSafe = false;
	static inline bool _hasTwoSafes = false;
	static inline bool _hasThreeSafes = false;
	static inline OnSuccess _onSuccess; // called after the video
};
