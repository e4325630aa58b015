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

// Brings all peers into the scene that the server chose, and tells it when each of them has arrived there. Entities
// that stand in the scene's file are the same on all peers by their order in it.
class SceneSync final : public Trackable
{
public:
	explicit SceneSync(Session& inSession);
	~SceneSync() override;

	// On the server.
	void Load(const std::string& inName);
	void Greet(Link& outLink);

	// On a client: it or its server is still on the way into the scene, as far as is known here.
	bool IsLoading(const Link& inServer) const;

	void HandleLoad(Link& inLink, BitReader& inMessage);
	void HandleLoaded(Link& inLink, BitReader& inMessage);

	// None when there is no such entity, or not any more.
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
