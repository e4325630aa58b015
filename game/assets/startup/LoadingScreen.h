#pragma once

#include "game/assets/loading/SpriteLoader.h"
#include "game/net/schema/EventListeners.h"

#include <string>
#include <vector>

namespace engine
{
class CanvasGroup;
class Image;
class Label;
class ParticleSystem;
} // namespace engine

// Loading screen with an image of the level. Shows and hides itself when the network loads scenes. Other code shows it
// on the way back to the menu.
class LoadingScreen final : public GlobalEventListener
{
public:
	// Returns nullptr before the startup has loaded it.
	static LoadingScreen* Instance() { return s_Instance.Get(); }
	// Turns on the loading screen's camera, to show a notice over a scene without a camera.
	static void ActivateCamera();
	// Also true while it fades out.
	static bool IsShown();

	void SceneLoadLocalBegin(const std::string& inMap) override;
	void SceneLoadLocalDone(const std::string& inMap) override;
	void Show(bool inShow);
	// Call it after the scene load has begun, if the player returns to the menu instead of the next match.
	void ShowMenuProgress() { SetNext(true); }

	void HandleCreated() override;
	void HandleDestroyed() override;
	static void Describe(engine::TypeDescription& outType);

private:
	void SetCanvasImage(const std::string& inMapName);
	void SetMapName(const std::string& inName);
	void SetNext(bool inIsMenu);
	void LoadMapSprites();
	engine::Task Fadeout(float inDuration, int inTaskID);

	engine::Ref<engine::SceneObject> m_RootSceneobject;
	engine::Ref<engine::SceneObject> m_Camera;
	engine::Ref<engine::CanvasGroup> m_CanvasGroup; // the image is on the same object
	engine::Ref<engine::ParticleSystem> m_ParticleSystem;
	engine::Ref<engine::Label> m_MapName;
	engine::Ref<engine::SceneObject> m_MatchProgress;
	engine::Ref<engine::SceneObject> m_MenuProgress;
	std::vector<SpriteLoader::RequestHolder> m_RequestHolders; // images of the levels, in MAP_NAMES order

	static inline int m_TaskID = 0; // incremented when shown or hidden; older fades stop
	static inline engine::Ref<engine::SceneObject> m_CameraInternal;
	static inline engine::Ref<LoadingScreen> s_Instance;
};
