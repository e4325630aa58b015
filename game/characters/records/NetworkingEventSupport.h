#pragma once

namespace engine
{
class NetEntity;
class SceneObject;
} // namespace engine

class BasicBrain;

// The ways between bodies, their brains and their networked entities. All of them take none, and give none where a
// link is missing.
namespace NetworkingEventSupport
{

engine::NetEntity* GetNetEntityFromTransform(const engine::SceneObject* inBody);
engine::SceneObject* GetSceneObjectFromNetEntity(const engine::NetEntity* inEntity);
BasicBrain* GetBrainFromNetEntity(const engine::NetEntity* inEntity);
engine::NetEntity* GetNetEntityFromBrain(const BasicBrain* inBrain);

// Both ways at once, for whoever has just built an entity's body.
void Link(engine::NetEntity& outEntity, engine::SceneObject& outBody);

} // namespace NetworkingEventSupport
