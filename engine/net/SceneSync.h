#pragma once

#include "engine/core/Trackable.h"

#include <string>
#include <vector>

namespace engine
{

class BitReader;
class Link;
class NetEntity;
class Scene;
class Session;

// Scene synchronization: makes all peers load the scene that the server has chosen, and tells the server when each
// client has finished. Covers late joins (join in progress), too. Entities in the scene's file are identified by their
// order in it.
class SceneSync final : public Trackable
{
public:
	explicit SceneSync(Session& inSession);

	// On the server. Greet is for a client that has just connected.
	void Load(const std::string& inName);
	void Greet(Link& outLink);

	// On a client: whether it or its server may still be loading the scene.
	bool IsLoading(const Link& inServer) const;

	void HandleLoad(Link& inLink, BitReader& inMessage);
	void HandleLoaded(Link& inLink, BitReader& inMessage);

	// Returns nullptr if there is no such entity, or not any more.
	NetEntity* Entity(int inIndex) const;
	void HandleAwake(NetEntity& outEntity);

private:
	void SendLoad(Link& outLink) const;
	void Begin(const std::string& inName);
	void HandleBuilt(Scene& inScene);
	void HandleSceneReady(const std::string& inName);

	Session& m_Session;
	int m_LoadNumber = 0; // 0: no scene has been loaded through the network
	std::string m_Name;
	bool m_IsLoading = false;
	std::vector<Ref<NetEntity>> m_Entities;
};

} // namespace engine
