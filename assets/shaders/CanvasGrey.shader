// A picture without its colours, for what is closed or over.
#include "Canvas"

#pragma fragment
void main() {
    vec4 picture = texture(_MainTex, v_uv);
    float brightness = dot(picture.rgb, vec3(0.3, 0.59, 0.11)) * 0.7;
    o_color = vec4(vec3(brightness), picture.a) * v_color;
}
