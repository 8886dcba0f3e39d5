; Pexaro.exe, which starts the application without a console.
Unicode true
Target amd64-unicode
Name "Pexaro"
OutFile "${OUTPUT}"
Icon "${ICON}"
RequestExecutionLevel user
SilentInstall silent
; Windows shows this name among the programs that start with it.
VIProductVersion "${VERSION}.0"
VIAddVersionKey "FileDescription" "Pexaro"
VIAddVersionKey "ProductName" "Pexaro"
VIAddVersionKey "ProductVersion" "${VERSION}"
VIAddVersionKey "FileVersion" "${VERSION}"
VIAddVersionKey "LegalCopyright" ""

Section
  ExecShell "open" "$EXEDIR\runtime\node.exe" '"$EXEDIR\app\start.js"' SW_HIDE
SectionEnd
