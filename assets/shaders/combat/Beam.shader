// A beam: a white core that thins as it fades, in a glow along which two patterns run against each other.
#include "combat/Ribbon"
#pragma default _LayerSpeed1 40
#pragma default _LayerSpeed2 -20

uniform sampler2D _MainTex;
uniform sampler2D _MainTex2;
uniform vec4 _MainTex_ST;
uniform vec4 _MainTex2_ST;
uniform float _LayerSpeed1;  // tenths of a repeat per second, both
uniform float _LayerSpeed2;
varying vec4 v_layers;

#pragma vertex
void main() {
    PrepareRibbon();
    float along = v_ribbon.x * max(_Control.z * 0.05, 1.0), across = a_position.y + 0.5;
    v_layers = vec4(along * _MainTex_ST.x - u_time.x * _LayerSpeed1 * 0.1, across,
                    along * _MainTex2_ST.x - u_time.x * _LayerSpeed2 * 0.1, across);
}

#pragma fragment
void main() {
    float inside = 1.0 - abs(v_ribbon.y);
    float pattern = texture(_MainTex, v_layers.xy).a + texture(_MainTex2, v_layers.zw).a;
    float core = smoothstep(0.9, 1.0, inside + 0.14 * _Color.a - 0.06);
    vec3 light = _Color.rgb * (inside * inside * 1.6 + inside * pattern * 1.8) + core * 1.8;
    o_color = vec4(light * u_tint.rgb, _Color.a * min(v_ribbon.z * 2.0, 1.0));
}
