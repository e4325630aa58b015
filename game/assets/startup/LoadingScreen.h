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

// Covers the picture while a level loads, with a view of that level. It shows and hides itself as the network loads
// scenes; others do the same around the way back to the menu.
class LoadingScreen final : public GlobalEventListener
{
public:
	// The one that lives; none before the start-up has loaded it.
	static LoadingScreen* Instance() { return s_Instance.Get(); }
	// Something is to be seen that needs a camera: a message over a scene that has none.
	static void ActivateCamera();
	// Also while it fades.
	static bool IsShown();

	void SceneLoadLocalBegin(const std::string& inMap) override;
	void SceneLoadLocalDone(const std::string& inMap) override;
	void Show(bool inShow);
	// After the beginning: the player has left, and no match follows.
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
	engine::Ref<engine::CanvasGroup> m_CanvasGroup; // the picture is on the same object
	engine::Ref<engine::ParticleSystem> m_ParticleSystem;
	engine::Ref<engine::Label> m_MapName;
	engine::Ref<engine::SceneObject> m_MatchProgress;
	engine::Ref<engine::SceneObject> m_MenuProgress;
	std::vector<SpriteLoader::RequestHolder> m_RequestHolders; // the pictures, in the order of the maps

	static inline int m_TaskID = 0; // the latest showing or hiding; older fades end
	static inline engine::Ref<engine::SceneObject> m_CameraInternal;
	static inline engine::Ref<LoadingScreen> s_Instance;
};
