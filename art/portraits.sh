#!/usr/bin/env bash
# Draws the pictures of the players who are built into the services. Needs ImageMagick.
set -euo pipefail
cd "$(dirname "$0")/../assets/Services"

# Name, background above and below, skin, hair, clothes.
portrait() {
  convert -size 384x384 "gradient:$2-$3" \
    -fill "$6" -draw "roundrectangle 62,268 322,470 92,92" \
    -fill "$4" -draw "roundrectangle 162,220 222,300 26,26" \
    -fill "$5" -draw "$7" \
    -fill "$4" -draw "ellipse 192,168 68,84 0,360" \
    -fill "$5" -draw "$8" \
    -fill '#20262B' -draw "circle 168,172 168,180" -draw "circle 216,172 216,180" \
    -fill none -stroke '#20262B' -strokewidth 5 -draw "bezier 170,212 182,224 202,224 214,212" \
    -resize 128x128 -strip -quality 85 "$1.jpg"
}

portrait Iris '#4FA3E0' '#27506E' '#E8B998' '#7A3B2E' '#E8ECEF' \
  "ellipse 192,186 92,112 0,360" "path 'M 118,170 C 104,44 280,44 266,170 C 244,122 196,118 178,108 C 168,132 140,138 118,170 Z'"
portrait Marek '#E0A040' '#6E4A1C' '#C98F6B' '#2B2320' '#3D4A52' \
  "ellipse 192,150 76,82 0,360" "path 'M 120,150 C 108,40 276,40 264,150 C 250,116 134,116 120,150 Z'"
