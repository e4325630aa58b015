#pragma once

namespace engine
{
class NetEntity;
class SceneObject;
} // namespace engine

class BasicBrain;

// Finds the network entity of a body or brain, and vice versa. All functions accept nullptr, and return nullptr if
// there is no link.
namespace NetworkingEventSupport
{

engine::NetEntity* GetNetEntityFromTransform(const engine::SceneObject* inBody);
engine::SceneObject* GetSceneObjectFromNetEntity(const engine::NetEntity* inEntity);
BasicBrain* GetBrainFromNetEntity(const engine::NetEntity* inEntity);
engine::NetEntity* GetNetEntityFromBrain(const BasicBrain* inBrain);

// Lets the entity and its body find each other. Call it after creating the body.
void Link(engine::NetEntity& outEntity, engine::SceneObject& outBody);

} // namespace NetworkingEventSupport
