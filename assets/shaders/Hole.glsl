// A soft round hole in a veil: 0 in the middle, 1 outside. `place` scales and shifts the screen onto the hole's square.
float Veil(vec2 screen, vec4 place) { return smoothstep(0.2, 0.5, length(screen * place.xy + place.zw - 0.5)); }
