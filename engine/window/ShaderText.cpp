#include "engine/window/ShaderText.h"

namespace engine
{

const std::string_view ShaderText::HEAD = R"(#version 300 es
precision highp float;
precision highp int;
precision highp sampler2DShadow;

layout(std140) uniform View
{
	mat4 u_ViewProjection;
	mat4 u_WorldToShadow;
	vec4 u_Eye; // w: seconds
	vec4 u_SunDirection; // towards the sun
	vec4 u_SunColor;
	vec4 u_AmbientTop;
	vec4 u_AmbientBottom;
	vec4 u_FogColor;
	vec4 u_Fog; // start, 1 / length, most lamps on a surface
	vec4 u_SkyTop;
	vec4 u_SkyBottom;
	vec4 u_LightPlaces[16]; // w: 1 / range squared
	vec4 u_LightColors[16]; // w: cosine of the cone's edge, below -1 for a point light
	vec4 u_LightDirections[16]; // w: 1 / width of the cone's soft edge
};

vec3 LightFrom(uint inLight, vec3 inPlace, vec3 inNormal)
{
	vec3 way = u_LightPlaces[inLight].xyz - inPlace;
	float squared = dot(way, way);
	float near = max(1.0 - squared * u_LightPlaces[inLight].w, 0.0);
	vec3 direction = way * inversesqrt(squared);
	float facing = max(dot(inNormal, direction) * 0.8 + 0.2, 0.0);
#ifdef SPOTS
	float cone = dot(-direction, u_LightDirections[inLight].xyz) - u_LightColors[inLight].w;
	facing *= clamp(cone * u_LightDirections[inLight].w, 0.0, 1.0);
#endif
	return u_LightColors[inLight].rgb * (near * near * facing);
}

vec3 LightFromAll(uvec4 inLights, vec3 inPlace, vec3 inNormal)
{
	vec3 light = vec3(0.0);
	// The bound is always 4. Compilers that do not know it leave the loop as it is, which they do in half the time.
	for (int i = 0; i < int(u_Fog.z) && inLights[i] != 255u; ++i)
	{
		light += LightFrom(inLights[i], inPlace, inNormal);
	}
	return light;
}
)";

const std::string_view ShaderText::SURFACE_VERTEX = R"(
layout(location = 0) in vec3 a_Position;
layout(location = 1) in vec3 a_Normal;
layout(location = 2) in vec2 a_Uv;
layout(location = 3) in vec4 a_Color;
layout(location = 4) in uint a_Bone;
layout(location = 5) in vec4 a_Row0;
layout(location = 6) in vec4 a_Row1;
layout(location = 7) in vec4 a_Row2;
layout(location = 8) in vec4 a_InstanceColor;
layout(location = 9) in vec4 a_Emission;
layout(location = 10) in uvec4 a_Lights;

uniform vec4 u_Extra[4];
uniform vec4 u_TextureArea; // offset, scale
uniform mat4 u_Projector;

#ifdef SKINNED
layout(std140) uniform Bones
{
	vec4 u_Bones[192];
};
#endif

#ifdef LIT
out vec3 v_Shade; // what the sun does not reach
out vec3 v_Sun;   // what it adds
#endif
#if defined(LIGHTS) || defined(SHINY)
out vec3 v_World;
out vec3 v_Normal;
#endif
out vec4 v_Color;
out vec2 v_FogAndGlow;
#if defined(TEXTURED) || defined(CUTOUT)
out vec2 v_Uv;
#endif
#ifdef SHADOWS
out vec3 v_Shadow;
#endif
#ifdef LIGHTS
flat out uvec4 v_Lights;
#endif
#ifdef PROJECTED
out vec4 v_Picture;
#endif

void main()
{
	vec4 position = vec4(a_Position, 1.0);
#ifdef SKINNED
	int bone = int(a_Bone) * 3;
	vec4 row0 = u_Bones[bone];
	vec4 row1 = u_Bones[bone + 1];
	vec4 row2 = u_Bones[bone + 2];
#else
	vec4 row0 = a_Row0;
	vec4 row1 = a_Row1;
	vec4 row2 = a_Row2;
#endif
	vec3 world = vec3(dot(row0, position), dot(row1, position), dot(row2, position));
	// Right for faces that look along an axis of their body, however that is stretched; near enough for the others.
	vec3 normal = normalize(vec3(dot(row0.xyz, a_Normal), dot(row1.xyz, a_Normal), dot(row2.xyz, a_Normal)));
#if defined(OUTLINE) && !defined(FILL)
	world += normal * u_Extra[2].x;
#endif
	gl_Position = u_ViewProjection * vec4(world, 1.0);
#ifdef HELD
	// The weapon in hand has a field of view of its own, and keeps to the front of the depth range so that it does
	// not reach into walls.
	gl_Position.xy *= u_Extra[0].z;
	gl_Position.z = mix(-gl_Position.w, gl_Position.z, u_Extra[0].w);
#endif
	vec3 color = a_Color.rgb * mix(vec3(1.0), a_InstanceColor.rgb, a_Color.a);
	v_Color = vec4(color * color, a_InstanceColor.a);
	v_FogAndGlow = vec2((gl_Position.w - u_Fog.x) * u_Fog.y, a_Emission.a);
	vec3 emission = a_Emission.rgb * a_Emission.rgb;
#ifdef LIT
	// Bodies have few, flat faces, so their corners know as much of the sky and the sun as every pixel would.
	v_Shade = v_Color.rgb * mix(u_AmbientBottom.rgb, u_AmbientTop.rgb, normal.y * 0.5 + 0.5) + emission;
	v_Sun = v_Color.rgb * u_SunColor.rgb * max(dot(normal, u_SunDirection.xyz), 0.0);
#ifdef CORNER_LIGHTS
	v_Shade += v_Color.rgb * LightFromAll(a_Lights, world, normal);
#endif
#else
	v_Color.rgb += emission;
#endif
#if defined(LIGHTS) || defined(SHINY)
	v_World = world;
	v_Normal = normal;
#endif
#if defined(TEXTURED) || defined(CUTOUT)
#ifdef WORLD_UV
	vec3 away = abs(normal);
	vec2 uv = away.y > max(away.x, away.z) ? world.xz : vec2(away.x > away.z ? world.z : world.x, world.y);
#else
	vec2 uv = a_Uv;
#endif
	v_Uv = uv * u_TextureArea.zw + u_TextureArea.xy;
#endif
#ifdef SHADOWS
	// A little off the surface, so that it does not shade itself.
	v_Shadow = (u_WorldToShadow * vec4(world + normal * 0.04, 1.0)).xyz * 0.5 + 0.5;
#endif
#ifdef LIGHTS
	v_Lights = a_Lights;
#endif
#ifdef PROJECTED
	v_Picture = u_Projector * vec4(world, 1.0);
#endif
#if defined(PROJECTED) || defined(COAT)
	gl_Position.z -= gl_Position.w * 1e-4;
#endif
}
)";

const std::string_view ShaderText::SURFACE_FRAGMENT = R"(
#ifdef LIT
in vec3 v_Shade;
in vec3 v_Sun;
#endif
#if defined(LIGHTS) || defined(SHINY)
in vec3 v_World;
in vec3 v_Normal;
#endif
in vec4 v_Color;
in vec2 v_FogAndGlow;
#if defined(TEXTURED) || defined(CUTOUT)
in vec2 v_Uv;
#endif
#ifdef SHADOWS
in vec3 v_Shadow;
uniform sampler2DShadow u_ShadowMap;
#endif
#ifdef LIGHTS
flat in uvec4 v_Lights;
#endif
#ifdef PROJECTED
in vec4 v_Picture;
#endif
uniform sampler2D u_MainTexture;
uniform sampler2D u_CutoffTexture;
uniform vec4 u_Extra[4];
out vec4 o_Color;

#ifdef SHADOWS
float SunReaches()
{
#ifdef SOFT_SHADOWS
	vec2 texel = 1.0 / vec2(textureSize(u_ShadowMap, 0));
	float sum = texture(u_ShadowMap, v_Shadow + vec3(-0.9, -0.4, 0.0) * vec3(texel, 0.0)) +
	            texture(u_ShadowMap, v_Shadow + vec3(0.4, -0.9, 0.0) * vec3(texel, 0.0)) +
	            texture(u_ShadowMap, v_Shadow + vec3(0.9, 0.4, 0.0) * vec3(texel, 0.0)) +
	            texture(u_ShadowMap, v_Shadow + vec3(-0.4, 0.9, 0.0) * vec3(texel, 0.0));
	return sum * 0.25;
#else
	return texture(u_ShadowMap, v_Shadow);
#endif
}
#endif

void main()
{
#ifdef DEPTH_ONLY
	return;
#endif
#ifdef PROJECTED
	vec3 place = v_Picture.xyz / v_Picture.w;
	if (v_Picture.w <= 0.0 || any(greaterThan(abs(place), vec3(1.0))))
	{
		discard;
	}
	vec4 slide = texture(u_MainTexture, place.xy * 0.5 + 0.5);
	float dark = slide.r * slide.a * u_Extra[0].x;
	// Nothing on what looks away, and softly out towards the far end.
	o_Color = vec4(vec3(1.0 - dark * clamp(2.0 - place.z * 2.0, 0.0, 1.0)), 1.0);
	return;
#endif
#ifdef FILL
	o_Color = vec4(sqrt(u_Extra[3].rgb), u_Extra[3].a);
	return;
#elif defined(OUTLINE) || defined(SILHOUETTE)
	o_Color = vec4(sqrt(u_Extra[1].rgb), u_Extra[1].a);
	return;
#endif
	float alpha = v_Color.a;
	float glow = v_FogAndGlow.y;
#ifdef LIT
	float sun = 1.0;
#ifdef SHADOWS
	sun = SunReaches();
#endif
	vec3 color = v_Shade + v_Sun * sun;
#if defined(LIGHTS) || defined(SHINY)
	vec3 normal = normalize(v_Normal);
#endif
#ifdef LIGHTS
	color += v_Color.rgb * LightFromAll(v_Lights, v_World, normal);
#endif
#else
	vec3 color = v_Color.rgb;
#endif
#ifdef TEXTURED
	vec4 texel = texture(u_MainTexture, v_Uv);
	color *= texel.rgb * texel.rgb;
	alpha *= texel.a;
#endif
#ifdef CUTOUT
	float left = texture(u_CutoffTexture, v_Uv).r - u_Extra[0].y;
	if (left < 0.0)
	{
		discard;
	}
	float edgeGlow = (1.0 - clamp(left * 12.0, 0.0, 1.0)) * step(0.001, u_Extra[0].y);
	color += u_Extra[1].rgb * edgeGlow;
	glow = max(glow, edgeGlow * 0.5);
#endif
#ifdef SHINY
	vec3 toEye = normalize(u_Eye.xyz - v_World);
	float edge = 1.0 - abs(dot(normal, toEye));
	edge *= edge;
#ifdef GLOSS
	float shine = max(dot(normal, normalize(toEye + u_SunDirection.xyz)), 0.0);
	shine *= shine;
	shine *= shine;
	shine *= shine;
	shine *= shine;
	color += u_Extra[0].x * (u_SunColor.rgb * (shine * sun) + u_AmbientTop.rgb * edge * 0.5);
#endif
#ifdef RIM
	color += u_Extra[2].rgb * edge;
#endif
#ifdef GLASS
	alpha = mix(alpha, 1.0, edge * edge * 0.8);
#endif
#ifdef SHINE
	float band = fract((v_World.x + v_World.y + v_World.z) * 0.5 - u_Eye.w * u_Extra[3].w);
	color += u_Extra[3].rgb * smoothstep(0.9, 1.0, band);
#endif
#endif
#ifdef FOG
	float fog = clamp(v_FogAndGlow.x, 0.0, 1.0);
	color = mix(color, u_FogColor.rgb, fog);
	glow *= 1.0 - fog;
#endif
#ifdef SEE_THROUGH
	o_Color = vec4(sqrt(color), alpha);
#else
	o_Color = vec4(sqrt(color), glow);
#endif
}
)";

const std::string_view ShaderText::RIBBON_VERTEX = R"(
layout(location = 0) in vec3 a_Position;
layout(location = 1) in vec2 a_Uv;
layout(location = 2) in vec4 a_Color;
out vec2 v_Uv;
out vec4 v_Color;
out float v_Depth;

void main()
{
	gl_Position = u_ViewProjection * vec4(a_Position, 1.0);
	v_Uv = a_Uv;
	v_Color = a_Color;
	v_Depth = gl_Position.w;
}
)";

const std::string_view ShaderText::RIBBON_FRAGMENT = R"(
in vec2 v_Uv;
in vec4 v_Color;
in float v_Depth;
uniform sampler2D u_MainTexture;
uniform vec4 u_Extra[4];
out vec4 o_Color;

void main()
{
	vec4 color = texture(u_MainTexture, v_Uv) * v_Color;
	float fog = clamp((v_Depth - u_Fog.x) * u_Fog.y, 0.0, 1.0);
#ifdef ADDITIVE
	o_Color = vec4(color.rgb * (color.a * (1.0 - fog)), color.a * u_Extra[0].x);
#else
	o_Color = vec4(mix(color.rgb, sqrt(u_FogColor.rgb), fog), color.a);
#endif
}
)";

const std::string_view ShaderText::PICTURE_VERTEX = R"(
out vec2 v_Uv;

void main()
{
	v_Uv = vec2(float((gl_VertexID << 1) & 2), float(gl_VertexID & 2));
	gl_Position = vec4(v_Uv * 2.0 - 1.0, 1.0, 1.0);
}
)";

const std::string_view ShaderText::SKY_VERTEX = R"(
uniform mat4 u_ScreenToWorld;
out vec3 v_Color;

// A net of SKY_COLUMNS by SKY_ROWS fields over the picture, each of two triangles.
void main()
{
	int field = gl_VertexID / 6;
	int corner = gl_VertexID % 6;
	vec2 place = vec2(field % SKY_COLUMNS, field / SKY_COLUMNS);
	place += vec2(corner == 1 || corner == 2 || corner == 4, corner == 2 || corner == 4 || corner == 5);
	place = place / vec2(SKY_COLUMNS, SKY_ROWS) * 2.0 - 1.0;
	gl_Position = vec4(place, 1.0, 1.0);
	vec4 far = u_ScreenToWorld * gl_Position;
	vec3 direction = normalize(far.xyz / far.w - u_Eye.xyz);
	float up = direction.y;
	vec3 color = mix(u_FogColor.rgb, u_SkyTop.rgb, 1.0 - pow(1.0 - clamp(up, 0.0, 1.0), 3.0));
	color = mix(color, u_SkyBottom.rgb, clamp(-up * 6.0, 0.0, 1.0));
	float sun = max(dot(direction, u_SunDirection.xyz), 0.0);
	v_Color = sqrt(color + u_SunColor.rgb * (pow(sun, 16.0) * 0.15 + pow(sun, 200.0) * 0.8));
}
)";

const std::string_view ShaderText::SKY_FRAGMENT = R"(
in vec3 v_Color;
out vec4 o_Color;

void main()
{
	o_Color = vec4(v_Color, 0.0);
}
)";

const std::string_view ShaderText::GLOW_FRAGMENT = R"(
in vec2 v_Uv;
uniform sampler2D u_MainTexture;
uniform vec4 u_Extra[4]; // 0: threshold
out vec4 o_Color;

void main()
{
	vec4 color = texture(u_MainTexture, v_Uv);
	float bright = max(color.r, max(color.g, color.b));
	float glow = max(color.a, clamp((bright - u_Extra[0].x) / (1.001 - u_Extra[0].x), 0.0, 1.0) * 0.5);
	o_Color = vec4(color.rgb * glow, 1.0);
}
)";

const std::string_view ShaderText::BLUR_FRAGMENT = R"(
in vec2 v_Uv;
uniform sampler2D u_MainTexture;
uniform vec4 u_Extra[4]; // 0: step
out vec4 o_Color;

void main()
{
	vec2 step = u_Extra[0].xy;
	// Between two pixels one reading gives both.
	vec3 color = texture(u_MainTexture, v_Uv).rgb * 0.227;
	color += (texture(u_MainTexture, v_Uv + step * 1.385).rgb + texture(u_MainTexture, v_Uv - step * 1.385).rgb) * 0.316;
	color += (texture(u_MainTexture, v_Uv + step * 3.231).rgb + texture(u_MainTexture, v_Uv - step * 3.231).rgb) * 0.070;
	o_Color = vec4(color, 1.0);
}
)";

const std::string_view ShaderText::GRADE_FRAGMENT = R"(
in vec2 v_Uv;
uniform sampler2D u_MainTexture;
uniform sampler2D u_SecondTexture; // what glows, blurred
uniform vec4 u_Extra[4]; // 0: exposure, contrast, saturation, bloom; 1: tint, corners
out vec4 o_Color;

void main()
{
	vec3 color = texture(u_MainTexture, v_Uv).rgb + texture(u_SecondTexture, v_Uv).rgb * u_Extra[0].w;
	color *= u_Extra[0].x * u_Extra[1].rgb;
	color = mix(vec3(dot(color, vec3(0.3, 0.59, 0.11))), color, u_Extra[0].z);
	color = mix(vec3(0.5), color, u_Extra[0].y);
	vec2 corner = v_Uv - 0.5;
	o_Color = vec4(color * (1.0 - u_Extra[1].w * dot(corner, corner) * 2.0), 1.0);
}
)";

const std::string_view ShaderText::CANVAS_VERTEX = R"(
layout(location = 0) in vec2 a_Position;
layout(location = 1) in vec2 a_Uv;
layout(location = 2) in vec4 a_Color;
uniform mat4 u_ToPicture;
out vec2 v_Uv;
out vec4 v_Color;
#ifdef CLIPPED
out vec2 v_Place;
#endif

void main()
{
	gl_Position = u_ToPicture * vec4(a_Position, 0.0, 1.0);
	v_Uv = a_Uv;
	v_Color = a_Color;
#ifdef CLIPPED
	v_Place = a_Position;
#endif
}
)";

const std::string_view ShaderText::CANVAS_FRAGMENT = R"(
in vec2 v_Uv;
in vec4 v_Color;
#ifdef CLIPPED
in vec2 v_Place;
uniform vec4 u_Clip; // left, bottom, right, top
#endif
#ifdef TEXTURED
uniform sampler2D u_MainTexture;
uniform float u_Grey; // 1 takes all colour away
#endif
out vec4 o_Color;

void main()
{
	o_Color = v_Color;
#ifdef CLIPPED
	if (any(lessThan(v_Place, u_Clip.xy)) || any(greaterThan(v_Place, u_Clip.zw)))
	{
		discard;
	}
#endif
#ifdef TEXTURED
	o_Color *= texture(u_MainTexture, v_Uv);
	o_Color.rgb = mix(o_Color.rgb, vec3(dot(o_Color.rgb, vec3(0.3, 0.59, 0.11))), u_Grey);
#endif
}
)";

} // namespace engine
