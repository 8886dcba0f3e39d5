; Pexaro.exe, which starts the application without a console. Where nothing opens, it says so.
!include FileFunc.nsh
Unicode true
Target amd64-unicode
Name "Pexaro"
Caption "Pexaro"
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

LoadLanguageFile "${NSISDIR}/Contrib/Language files/PortugueseBR.nlf"
LoadLanguageFile "${NSISDIR}/Contrib/Language files/Portuguese.nlf"
LoadLanguageFile "${NSISDIR}/Contrib/Language files/English.nlf"
LoadLanguageFile "${NSISDIR}/Contrib/Language files/Spanish.nlf"
LangString failed ${LANG_PORTUGUESEBR} "O Pexaro não pôde ser aberto. Instale-o de novo. Se não adiantar, veja se o antivírus bloqueou um arquivo dele."
LangString failed ${LANG_PORTUGUESE} "O Pexaro não pôde ser aberto. Instale-o de novo. Se não adiantar, veja se o antivírus bloqueou um arquivo dele."
LangString failed ${LANG_ENGLISH} "Pexaro could not be opened. Install it again. If that does not help, see whether the antivirus has blocked one of its files."
LangString failed ${LANG_SPANISH} "No se pudo abrir Pexaro. Instálelo de nuevo. Si no sirve, vea si el antivirus ha bloqueado uno de sus archivos."

Section
  ${GetParameters} $0
  StrCmp $0 "/failed" failed
  ClearErrors
  ExecShell "open" "$EXEDIR\runtime\node.exe" '"$EXEDIR\app\start.js"' SW_HIDE
  IfErrors failed
  Return
  failed:
  MessageBox MB_ICONSTOP "$(failed)"
SectionEnd
