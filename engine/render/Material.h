#pragma once

#include "engine/core/DeviceResource.h"
#include "engine/maths/Shapes.h"

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine
{

class Texture;

// Name of a material property ("_Color"), converted to an ID once. Keep it where a value is set in each frame.
class PropertyId
{
public:
	PropertyId() = default;
	PropertyId(std::string_view inName);
	PropertyId(const char* inName) : PropertyId(std::string_view(inName)) {}
	PropertyId(const std::string& inName) : PropertyId(std::string_view(inName)) {}

	const std::string& Name() const;
	bool operator==(const PropertyId&) const = default;

private:
	int m_Number = -1;
};

// Material: the name of a shader, and named values for it. Renderers share materials, so a change affects all of them;
// see Renderer::MaterialInstance for a copy. Stored as data/PATH.material:
//
//     <Material Shader="Lit" Color="#3060c0" Texture="textures/Bricks">
//         <Colors><Item Name="_Emission" Value="#ff8000"/></Colors>
//         <Floats><Item Name="_Gloss" Value="0.5"/></Floats>
//         <Keywords><Item>WORLD_UV</Item></Keywords>
//     </Material>
//
// The shaders are listed in engine/render/ShaderTable.cpp.
class Material
{
public:
	explicit Material(std::string inShader, std::string inName = {});
	Material(const Material&) = default;
	Material& operator=(const Material&) = default;

	static std::shared_ptr<Material> LoadResource(const std::string& inPath);

	const std::string& Name() const { return m_Name; }
	void SetName(std::string inName) { m_Name = std::move(inName); }
	const std::string& Shader() const { return m_Shader; }
	void SetShader(std::string inShader);

	// Whether the material has a value of that name.
	bool HasProperty(PropertyId inId) const;
	// Values that were never set are 0, white or nullptr.
	float GetFloat(PropertyId inId) const;
	void SetFloat(PropertyId inId, float inValue);
	Color GetColor(PropertyId inId) const;
	void SetColor(PropertyId inId, const Color& inValue);
	std::shared_ptr<Texture> GetTexture(PropertyId inId) const;
	void SetTexture(PropertyId inId, std::shared_ptr<Texture> inTexture);
	// Offset and tiling of the texture.
	Vector2 TextureOffset(PropertyId inId) const;
	Vector2 TextureScale(PropertyId inId) const;
	void SetTextureOffset(PropertyId inId, Vector2 inOffset);
	void SetTextureScale(PropertyId inId, Vector2 inScale);

	// "_Color" and "_MainTex".
	Color MainColor() const;
	void SetMainColor(const Color& inValue);
	std::shared_ptr<Texture> MainTexture() const;
	void SetMainTexture(std::shared_ptr<Texture> inTexture);

	bool IsKeywordEnabled(std::string_view inKeyword) const;
	void EnableKeyword(std::string_view inKeyword);
	void DisableKeyword(std::string_view inKeyword);

	// A tag such as "RenderType" selects what a camera with a replacement shader renders. An empty value restores the
	// shader's own tag.
	std::string_view OverrideTag(std::string_view inTag) const;
	void SetOverrideTag(std::string_view inTag, std::string_view inValue);

	// Lower ones are drawn first: 2000 opaque, 2450 alpha test, 3000 transparent. A negative value restores the
	// shader's own.
	int RenderQueue() const;
	void SetRenderQueue(int inQueue);

	// Changes with every modification, so that the device can update its copy.
	int Version() const { return m_Version; }

	mutable DeviceResource DeviceData;

private:
	struct TextureSlot
	{
		std::shared_ptr<engine::Texture> Texture;
		Vector2 Offset;
		Vector2 Scale{1.0f, 1.0f};
	};
	template <class Value>
	using Values = std::vector<std::pair<PropertyId, Value>>;

	TextureSlot& ChangeTexture(PropertyId inId);

	std::string m_Name;
	std::string m_Shader;
	int m_RenderQueue = -1;
	int m_Version = 1;
	Values<float> m_Floats;
	Values<Color> m_Colors;
	Values<TextureSlot> m_Textures;
	std::vector<std::string> m_Keywords;
	std::vector<std::pair<std::string, std::string>> m_Tags;
};

} // namespace engine
