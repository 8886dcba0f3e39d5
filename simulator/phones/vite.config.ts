/*
 * Builds with relative asset paths; emptyOutDir is explicit because outDir lies outside the root.
 */
import react from '@vitejs/plugin-react'
import { defineConfig } from 'vite'

export default defineConfig({
  base: './',
  plugins: [react()],
  build: { outDir: '../../dist/phones', emptyOutDir: true, chunkSizeWarningLimit: 2000 },
})
