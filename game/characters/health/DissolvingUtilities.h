#pragma once

#include "engine/core/Task.h"
#include "engine/maths/Shapes.h"
#include "engine/render/Material.h"

#include <functional>
#include <memory>
#include <optional>
#include <vector>

namespace engine
{
class Renderer;
class SceneObject;
class Texture;
} // namespace engine

class HumanStatus;

// Removes corpses, dropped weapons and shot-off masks from view, either far away or with a dissolve effect.
namespace DissolvingUtilities
{

inline constexpr float CUTOFF_MIN = 0.0f;
inline constexpr float CUTOFF_MAX = 0.7f;
inline constexpr float EDGE_WIDTH = 10.0f / 255.0f; // not used by any shader
inline constexpr float SEND_TO_SKY_DELAY = 2.5f;    // seconds

// Renderer of a character. While dissolving, it uses copies of its materials.
struct MaterialHolder
{
	engine::Ref<engine::Renderer> m_Renderer;
	std::vector<std::shared_ptr<engine::Material>> m_Materials; // the originals, while dissolving
	bool m_IsDissolving = false;
};

// Current positions of a body's hips and head.
struct BodyLength
{
	engine::Vector3 Hips;
	engine::Vector3 Head;
};

// After a delay, moves the object far out of view, unless it has a parent by then or inIsOver returns true: the
// character may have respawned, or died again. Also resets a soldier's ragdoll. Start the task on any component that
// stays alive.
engine::Task SendToSky(engine::Ref<engine::SceneObject> outObject, engine::Ref<HumanStatus> inStatus,
                       std::function<bool()> inIsOver = nullptr);
// Like `SendToSky`, but for the body of a networked human and timed by the wall clock. If the character has respawned
// by then, its body is put back.
engine::Task SendToSkyAndReturn(engine::Ref<engine::SceneObject> outObject, engine::Ref<engine::SceneObject> inParent,
                                engine::Ref<HumanStatus> inStatus, std::function<bool()> inIsDead);
engine::Task ReturnFromSky(engine::Ref<engine::SceneObject> outObject, engine::Ref<engine::SceneObject> inParent);

// Switches between an opaque and an alpha-tested material.
void SetupMaterial(engine::Material& outMaterial, bool inIsOpaque);
bool IsPBRShader(const engine::Material* inMaterial);
// All enabled renderers of the body, except particles and muzzle flashes.
std::vector<MaterialHolder> SetupMaterials(const engine::SceneObject& inRoot);
// Starts a dissolve effect with glowing edges. The darkest parts of the noise texture vanish first.
void StartDissolving(std::vector<MaterialHolder>& ioHolders, const std::shared_ptr<engine::Texture>& inNoise,
                     const engine::Color& inEdge);
// 0 is intact, 1 almost completely dissolved. With inLength, the body also vanishes from the feet up.
void SetDissolved(const std::vector<MaterialHolder>& inHolders, float inShare,
                  const std::optional<BodyLength>& inLength = {});
void SwitchMaterialToOriginal(std::vector<MaterialHolder>& outHolders);

} // namespace DissolvingUtilities
