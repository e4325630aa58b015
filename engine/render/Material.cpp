#include "engine/render/Material.h"

#include "engine/core/DataFile.h"
#include "engine/core/Resources.h"
#include "engine/render/ShaderTable.h"
#include "engine/render/Texture.h"

#include <algorithm>
#include <functional>
#include <map>

namespace engine
{

namespace
{

struct PropertyNames
{
	std::map<std::string, int, std::less<>> Numbers;
	std::vector<std::string> Names;
};

PropertyNames& Properties()
{
	static PropertyNames properties;
	return properties;
}

const PropertyId COLOR("_Color");
const PropertyId MAIN_TEXTURE("_MainTex");

template <class Value>
const Value* FindValue(const std::vector<std::pair<PropertyId, Value>>& inValues, PropertyId inId)
{
	for (const auto& [id, value] : inValues)
	{
		if (id == inId)
		{
			return &value;
		}
	}
	return nullptr;
}

template <class Value>
Value& ChangeValue(std::vector<std::pair<PropertyId, Value>>& inValues, PropertyId inId)
{
	for (auto& [id, value] : inValues)
	{
		if (id == inId)
		{
			return value;
		}
	}
	return inValues.emplace_back(inId, Value()).second;
}

template <class T>
struct NamedValue
{
	std::string Name;
	T Value{};

	static void Describe(RecordDescription<NamedValue>& outRecord)
	{
		outRecord.Field("Name", &NamedValue::Name);
		outRecord.Field("Value", &NamedValue::Value);
	}
};

struct MaterialFile
{
	std::string Shader = "Lit";
	int Queue = -1;
	engine::Color Color;
	std::shared_ptr<engine::Texture> Texture;
	Vector2 TextureOffset;
	Vector2 TextureScale{1.0f, 1.0f};
	std::vector<NamedValue<engine::Color>> Colors;
	std::vector<NamedValue<float>> Floats;
	std::vector<NamedValue<std::shared_ptr<engine::Texture>>> Textures;
	std::vector<std::string> Keywords;

	static void Describe(RecordDescription<MaterialFile>& outRecord)
	{
		outRecord.Field("Shader", &MaterialFile::Shader);
		outRecord.Field("Queue", &MaterialFile::Queue);
		outRecord.Field("Color", &MaterialFile::Color);
		outRecord.Field("Texture", &MaterialFile::Texture);
		outRecord.Field("TextureOffset", &MaterialFile::TextureOffset);
		outRecord.Field("TextureScale", &MaterialFile::TextureScale);
		outRecord.Field("Colors", &MaterialFile::Colors);
		outRecord.Field("Floats", &MaterialFile::Floats);
		outRecord.Field("Textures", &MaterialFile::Textures);
		outRecord.Field("Keywords", &MaterialFile::Keywords);
	}
};

} // namespace

PropertyId::PropertyId(std::string_view inName)
{
	PropertyNames& properties = Properties();
	const auto found = properties.Numbers.find(inName);
	if (found != properties.Numbers.end())
	{
		m_Number = found->second;
		return;
	}
	m_Number = static_cast<int>(properties.Names.size());
	properties.Names.emplace_back(inName);
	properties.Numbers.emplace(inName, m_Number);
}

const std::string& PropertyId::Name() const
{
	static const std::string none;
	return m_Number >= 0 ? Properties().Names[static_cast<std::size_t>(m_Number)] : none;
}

Material::Material(std::string inShader, std::string inName) : m_Name(std::move(inName)), m_Shader(std::move(inShader))
{
}

std::shared_ptr<Material> Material::LoadResource(const std::string& inPath)
{
	const std::optional<std::string> file = Resources::FindFile(inPath, {".material"});
	MaterialFile content;
	if (!file || !DataFile::Read(*file, content))
	{
		return nullptr;
	}
	auto material = std::make_shared<Material>(content.Shader, inPath.substr(inPath.rfind('/') + 1));
	material->m_RenderQueue = content.Queue;
	material->m_Keywords = content.Keywords;
	material->SetMainColor(content.Color);
	if (content.Texture != nullptr)
	{
		material->SetMainTexture(content.Texture);
		material->SetTextureOffset(MAIN_TEXTURE, content.TextureOffset);
		material->SetTextureScale(MAIN_TEXTURE, content.TextureScale);
		// Opaque surfaces have repeating patterns. The others show sparks, blob shadows or cracks, which stay sharp at
		// every quality.
		if (ShaderTable::Find(content.Shader).Blend != ShaderBlend::None)
		{
			content.Texture->SetIsPicture();
		}
	}
	for (const auto& color : content.Colors)
	{
		material->SetColor(color.Name, color.Value);
	}
	for (const auto& number : content.Floats)
	{
		material->SetFloat(number.Name, number.Value);
	}
	for (const auto& texture : content.Textures)
	{
		material->SetTexture(texture.Name, texture.Value);
	}
	return material;
}

void Material::SetShader(std::string inShader)
{
	m_Shader = std::move(inShader);
	++m_Version;
}

bool Material::HasProperty(PropertyId inId) const
{
	return FindValue(m_Floats, inId) != nullptr || FindValue(m_Colors, inId) != nullptr ||
	       FindValue(m_Textures, inId) != nullptr;
}

float Material::GetFloat(PropertyId inId) const
{
	const float* value = FindValue(m_Floats, inId);
	return value != nullptr ? *value : 0.0f;
}

void Material::SetFloat(PropertyId inId, float inValue)
{
	ChangeValue(m_Floats, inId) = inValue;
	++m_Version;
}

Color Material::GetColor(PropertyId inId) const
{
	const Color* value = FindValue(m_Colors, inId);
	return value != nullptr ? *value : Color();
}

void Material::SetColor(PropertyId inId, const Color& inValue)
{
	ChangeValue(m_Colors, inId) = inValue;
	++m_Version;
}

std::shared_ptr<Texture> Material::GetTexture(PropertyId inId) const
{
	const TextureSlot* slot = FindValue(m_Textures, inId);
	return slot != nullptr ? slot->Texture : nullptr;
}

Material::TextureSlot& Material::ChangeTexture(PropertyId inId)
{
	++m_Version;
	return ChangeValue(m_Textures, inId);
}

void Material::SetTexture(PropertyId inId, std::shared_ptr<engine::Texture> inTexture)
{
	ChangeTexture(inId).Texture = std::move(inTexture);
}

Vector2 Material::TextureOffset(PropertyId inId) const
{
	const TextureSlot* slot = FindValue(m_Textures, inId);
	return slot != nullptr ? slot->Offset : Vector2();
}

Vector2 Material::TextureScale(PropertyId inId) const
{
	const TextureSlot* slot = FindValue(m_Textures, inId);
	return slot != nullptr ? slot->Scale : Vector2{1.0f, 1.0f};
}

void Material::SetTextureOffset(PropertyId inId, Vector2 inOffset)
{
	ChangeTexture(inId).Offset = inOffset;
}

void Material::SetTextureScale(PropertyId inId, Vector2 inScale)
{
	ChangeTexture(inId).Scale = inScale;
}

Color Material::MainColor() const
{
	return GetColor(COLOR);
}

void Material::SetMainColor(const Color& inValue)
{
	SetColor(COLOR, inValue);
}

std::shared_ptr<Texture> Material::MainTexture() const
{
	return GetTexture(MAIN_TEXTURE);
}

void Material::SetMainTexture(std::shared_ptr<engine::Texture> inTexture)
{
	SetTexture(MAIN_TEXTURE, std::move(inTexture));
}

bool Material::IsKeywordEnabled(std::string_view inKeyword) const
{
	return std::find(m_Keywords.begin(), m_Keywords.end(), inKeyword) != m_Keywords.end();
}

void Material::EnableKeyword(std::string_view inKeyword)
{
	if (!IsKeywordEnabled(inKeyword))
	{
		m_Keywords.emplace_back(inKeyword);
		++m_Version;
	}
}

void Material::DisableKeyword(std::string_view inKeyword)
{
	m_Version += std::erase(m_Keywords, inKeyword) > 0 ? 1 : 0;
}

std::string_view Material::OverrideTag(std::string_view inTag) const
{
	for (const auto& [tag, value] : m_Tags)
	{
		if (tag == inTag)
		{
			return value;
		}
	}
	return {};
}

void Material::SetOverrideTag(std::string_view inTag, std::string_view inValue)
{
	std::erase_if(m_Tags, [inTag](const auto& inEntry) { return inEntry.first == inTag; });
	if (!inValue.empty())
	{
		m_Tags.emplace_back(inTag, inValue);
	}
	++m_Version;
}

int Material::RenderQueue() const
{
	return m_RenderQueue >= 0 ? m_RenderQueue : ShaderTable::Find(m_Shader).Queue;
}

void Material::SetRenderQueue(int inQueue)
{
	m_RenderQueue = inQueue;
	++m_Version;
}

} // namespace engine
